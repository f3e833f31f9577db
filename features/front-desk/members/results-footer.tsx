/*
 * Draws the end of the member list from its paging state: a panel after a failure, a loading
 * block, the button for more and a closing note. The panel's retry and the button both call
 * loadMore.
 */
import { StyleSheet, View } from "react-native";
import { TextPanel } from "@/features/frame/text-panel";
import { ActionButton } from "@/ui/blocks/action-button";
import { LoadingBlock } from "@/ui/blocks/loading-block";
import { Note } from "@/ui/text/note";
import { spacingTokens } from "@/ui/theme/tokens";
import type { MemberList } from "./use-member-list";

/** What comes after the last member shown. */
export function ResultsFooter({ list: { more, canLoadMore, reachedLimit, loadMore }, isSearch }: { list: MemberList; isSearch: boolean }) {
  // A search has its own note, whatever reachedLimit says. In a plain list an unset reachedLimit
  // becomes the note itself and is dropped by the check below.
  const note = isSearch
    ? "Search returns up to 25 members. Refine the search if needed."
    : reachedLimit && `Showing the first ${reachedLimit} records. Search to narrow the list further.`;
  // While a page loads the button stays in place but is disabled, so it cannot ask twice.
  return (
    <View style={styles.footer}>
      {more === "failed" ? (
        <TextPanel title="More members unavailable" text="The next page could not be loaded. Try again.">
          <ActionButton label="Try again" onPress={loadMore} />
        </TextPanel>
      ) : null}
      {more === "loading" ? <LoadingBlock what="more members" /> : null}
      {canLoadMore ? <ActionButton label="Load more members" variant="quiet" disabled={more === "loading"} onPress={loadMore} /> : null}
      {note ? <Note kind="caption" text={note} /> : null}
    </View>
  );
}

const styles = StyleSheet.create({ footer: { gap: spacingTokens.md, paddingTop: spacingTokens.md } });
