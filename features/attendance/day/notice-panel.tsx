/*
 * Draws a titled list that is read page by page through the load function it is given. Callers
 * supply the read, the ids and the two lines of each entry; usePages keeps the items and its
 * status decides which view appears. The only state held here is a counter of attempts.
 */
import { useState } from "react";
import { StyleSheet, View } from "react-native";
import { ActionButton } from "@/ui/blocks/action-button";
import { Panel } from "@/ui/blocks/panel";
import { SessionExpiredState } from "@/ui/blocks/state-panels";
import { StatusLine } from "@/ui/blocks/status-line";
import { type Page, usePages } from "@/ui/loading/use-pages";
import { Note } from "@/ui/text/note";
import { ThemedText } from "@/ui/text/themed-text";

type NoticePanelProps<Notice> = {
  title: string;
  info: readonly string[];
  intro: string;
  /** In lower case, as in "Loading pass notices…". */
  what: string;
  empty: string;
  load: (cursor: string | undefined) => Promise<Page<Notice>>;
  /** Another one starts the list over. */
  listKey: string;
  /**
   * Must be unique within the list, since it also serves as the React key.
   */
  idOf: (notice: Notice) => string;
  linesOf: (notice: Notice) => [string, string];
};

/** A record to read page by page. Without the right to it there is no panel. */
export function NoticePanel<Notice>({ title, info, intro, what, empty, load, listKey, idOf, linesOf }: NoticePanelProps<Notice>) {
  const [attempt, setAttempt] = useState(0);
  // Either key starts the list over at the first page: another listKey, or a retry that raises
  // attempt from 0 to 1. Load takes undefined for the first page, so a null cursor is converted.
  const { status, items, more, loadMore } = usePages({ load: (cursor) => load(cursor ?? undefined), idOf, keys: [listKey, String(attempt)] });
  if (status === "session-expired") return <SessionExpiredState />;
  if (status === "no-access") return null;
  // A further page that fails counts as a failure of the whole list, so the entries already read
  // give way to the message. It is tested before the empty case, so a failed read is not taken for
  // an empty record.
  const hasFailed = status === "offline" || status === "server" || more === "failed";
  return (
    <Panel title={title} info={info}>
      <Note text={intro} />
      {hasFailed ? (
        <>
          <StatusLine message={`${title} could not be loaded.`} tone="danger" />
          <ActionButton variant="quiet" label="Try again" onPress={() => setAttempt(attempt + 1)} />
        </>
      ) : status === "loading" || items.length === 0 ? (
        <Note text={status === "loading" ? `Loading ${what}…` : empty} />
      ) : (
        <>
          {items.map((notice) => {
            const [first, second] = linesOf(notice);
            return (
              <View key={idOf(notice)} style={styles.notice}>
                <ThemedText kind="body">{first}</ThemedText>
                <Note kind="caption" text={second} />
              </View>
            );
          })}
          {more === "end" ? null : (
            <ActionButton variant="quiet" label={more === "loading" ? "Loading…" : "Load more"} disabled={more === "loading"} onPress={loadMore} />
          )}
        </>
      )}
    </Panel>
  );
}

const styles = StyleSheet.create({ notice: { gap: 2 } });
