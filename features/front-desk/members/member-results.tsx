/*
 * Shows a gym's members as one list under the search box, segments and branches that narrow it.
 * Those choices live here and go into useMemberList together with the sync snapshot and the early
 * read; its result then passes through useStill before the rows are drawn. Reloading comes in
 * three widths: on focus the saved rows and the sync, from the sync header also the photo
 * addresses, and from the screen's refresh the live list and the gym's facts as well. A link can
 * preset the segment, after which its parameter is cleared.
 */
import { useNavigation, useRouter } from "expo-router";
import { type ReactNode, useCallback, useEffect, useRef, useState } from "react";
import { type HostInstance, StyleSheet, View } from "react-native";
import type { LocalMember } from "@/data/local/readers";
import type { StaffRole } from "@/features/frame/role-rights";
import { canRecordAttendance } from "@/features/frame/role-rights";
import { Rows } from "@/features/frame/screen";
import { TextPanel } from "@/features/frame/text-panel";
import { INCOMPLETE_COPY } from "@/features/front-desk/incomplete-copy";
import { forgetPhotoUrls } from "@/features/members/photos/load-photo-url";
import { MemberFailurePanel } from "@/features/members/record/member-failure-panel";
import { LiveSyncHeader } from "@/features/shell/sync/live-sync-header";
import { useStaffSync } from "@/features/shell/sync/staff-sync";
import { ActionButton } from "@/ui/blocks/action-button";
import { useReveal } from "@/ui/blocks/pinned-bar";
import { useFocusReload } from "@/ui/loading/focus-reload";
import { runRefreshTasks } from "@/ui/loading/refresh-tasks";
import { useScreenRefreshSlot } from "@/ui/loading/screen-refresh";
import { useStill } from "@/ui/loading/use-still";
import { Note } from "@/ui/text/note";
import { useIsLargeText } from "@/ui/text/text-scale";
import { ThemedText } from "@/ui/text/themed-text";
import { spacingTokens } from "@/ui/theme/tokens";
import { BranchChips, SegmentChips } from "./member-filters";
import { MemberRow } from "./member-row";
import { isMemberSegment, type MemberSegment, memberSegments } from "./member-segments";
import { ResultsFooter } from "./results-footer";
import { SearchBox } from "./search-box";
import type { EarlyMembers } from "./use-early-members";
import { useGymFacts } from "./use-gym-facts";
import { type MemberList, useMemberList } from "./use-member-list";

export type MemberResultsProps = {
  businessId: string;
  accountId: string;
  /** False when the copy on this phone stands in for the server. */
  online: boolean;
  /**
   * Used here only to decide whether the rows may offer a message.
   */
  role: StaffRole | null;
  /** The segment that the link names. */
  routeSegment?: string;
  early: EarlyMembers | null;
};

/** The gym's members in one long list, with everything that chooses among them at its head. */
export function MemberResults({ businessId, accountId, online, role, routeSegment, early }: MemberResultsProps) {
  const router = useRouter();
  const sync = useStaffSync(accountId, businessId);
  const [query, setQuery] = useState("");
  const [segment, setSegment] = useRouteSegment(routeSegment);
  const [wantedBranchId, setWantedBranchId] = useState<string | null>(null);
  // Counts the reloads of saved rows. It reaches each row and is part of extraData, so that the
  // list draws its rows again even when the members are unchanged.
  const [photoVersion, setPhotoVersion] = useState(0);
  const isLargeText = useIsLargeText();

  const gym = useGymFacts({ businessId, online, early });
  // A choice counts only while the gym still has that branch. If the chosen one disappears from
  // the list, the filter falls back to null, which is all branches, instead of leaving a filter
  // with no chip to undo it.
  const branchId = gym.branches.some(({ id }) => id === wantedBranchId) ? wantedBranchId : null;
  const list = useMemberList({ accountId, businessId, online, query, segment, branchId, snapshot: sync.snapshot, early });
  const searchBox = useRef<HostInstance>(null);
  const reveal = useReveal();

  const reloadSaved = () => {
    setPhotoVersion((version) => version + 1);
    list.reloadSaved();
  };
  // Coming back to the screen keeps the known photo addresses; only refresh drops them.
  useFocusReload(() => {
    reloadSaved();
    sync.refresh();
  });
  const refresh = () => {
    // Must come before reloadSaved raises the photo version, or the rows could be drawn again with
    // the old addresses.
    forgetPhotoUrls();
    return runRefreshTasks([sync.refreshAsync, reloadSaved]);
  };
  // Wraps refresh and adds the two reads that go beyond the saved copy, so the parts are reloaded
  // by one gesture.
  useScreenRefreshSlot({ reload: () => runRefreshTasks([refresh, list.reloadLive, gym.reload]) });

  const search = (wanted: string) => {
    setQuery(wanted);
    // Scrolls to the box only for a real search; emptying it leaves the list where it is.
    if (wanted) reveal(searchBox.current, "top");
  };
  // Stays the same function until the router or the gym changes, so that a new render alone does
  // not hand the rows a new prop.
  const openMember = useCallback(
    (memberId: string) => router.navigate({ pathname: "/staff/live/members/[memberId]", params: { businessId, memberId } }),
    [router, businessId],
  );
  const canMessage = canRecordAttendance(role);
  // Rows call hold when a press begins and release when it ends. They are drawn from still and not
  // from list, so the two can differ for a while.
  const { still, hold, release } = useStill(list);
  const { shown, isOutdated } = still;
  // While the rows are outdated the line says that members are loading, since a count taken from
  // list would not describe the rows on screen.
  const line = isOutdated ? LOADING : metaLine(list, online);
  // extraData joins the values outside the members that change how a row looks. onEndReached is
  // set only while more can be loaded and no load is under way, so reaching the end again does not
  // start a second one.
  return (
    <>
      <LiveSyncHeader accountId={accountId} businessId={businessId} sync={{ ...sync, refresh }} />
      <SearchBox onFocus={list.prepareSearch} onSearch={search} ref={searchBox} />
      <SegmentChips selected={segment} summary={gym.summary} onSelect={setSegment} />
      {gym.branches.length > 1 ? <BranchChips branches={gym.branches} selectedId={branchId} onSelect={setWantedBranchId} /> : null}
      {gym.expectsBranches ? <View style={styles.branchesToCome} /> : null}
      <ThemedText kind="label" tone="muted" aria-live="polite">
        {line}
      </ThemedText>
      <Rows
        data={shown?.members ?? NO_MEMBERS}
        keyExtractor={idOf}
        extraData={`${photoVersion} ${isOutdated} ${isLargeText}`}
        renderItem={({ item }) => (
          <MemberRow
            member={item}
            businessId={businessId}
            canMessage={canMessage}
            isOutdated={isOutdated}
            isLargeText={isLargeText}
            photoVersion={photoVersion}
            onOpen={openMember}
            onPressIn={hold}
            onPressOut={release}
          />
        )}
        ListEmptyComponent={
          <View style={styles.empty}>
            <EmptyList list={list} online={online} query={query} segment={segment} />
          </View>
        }
        ListFooterComponent={<ResultsFooter list={list} isSearch={Boolean(query)} />}
        onEndReached={list.canLoadMore && list.more === "idle" ? list.loadMore : undefined}
      />
    </>
  );
}

/**
 * One shared array, so that an empty list keeps the same data from render to render.
 */
const NO_MEMBERS: readonly LocalMember[] = [];
const idOf = ({ id }: LocalMember) => id;

const LOADING = "Loading members…";

/** Each link chooses the segment once; after it, the chips do. */
function useRouteSegment(routeSegment: string | undefined): [MemberSegment, (segment: MemberSegment) => void] {
  const { setParams } = useNavigation();
  const [segment, setSegment] = useState<MemberSegment>("all");
  // The last parameter that was acted on. Without it, each render would set the link's segment
  // again and override the chips.
  const [followed, setFollowed] = useState<string | undefined>(undefined);
  // Setting state during render makes React render again at once, before the old segment is shown;
  // the comparison then holds and ends the loop. Once the effect has cleared the parameter,
  // followed returns to undefined while the segment stays, so the same link works a second time.
  if (routeSegment !== followed) {
    setFollowed(routeSegment);
    if (isMemberSegment(routeSegment)) setSegment(routeSegment);
  }
  // The tab stays built behind the others: left in place, the same link would change nothing the next time.
  useEffect(() => {
    // The cast is there because the untyped navigation object accepts no parameters by its type.
    if (routeSegment !== undefined) setParams({ segment: undefined } as never);
  }, [routeSegment, setParams]);
  return [segment, setSegment];
}

function metaLine({ shown, isPartial }: MemberList, online: boolean): string {
  // Uses the query that the shown members belong to, not the text now in the box. Three saved
  // matches for "asha" without a connection read: Search results for “asha” · 3 shown · saved on
  // this phone · offline.
  const title = shown?.query ? `Search results for “${shown.query}”` : "Members";
  const facts = [`${shown?.members.length ?? 0} shown`];
  if (shown?.source === "saved") facts.push("saved on this phone");
  if (isPartial) facts.push("not complete yet");
  if (!online) facts.push("offline");
  return [title, ...facts].join(" · ");
}

type EmptyListProps = { list: MemberList; online: boolean; query: string; segment: MemberSegment };

/**
 * The order of the checks matters: a failure comes first, then an incomplete copy, and only then
 * may the text say that there are no members.
 */
function EmptyList({ list: { failure, isLoading, isPartial, reloadLive }, online, query, segment }: EmptyListProps): ReactNode {
  if (failure && online) return <MemberFailurePanel mainAction="sign-in" kind={failure} title="Members unavailable" onRetry={reloadLive} />;
  // Offline, the kind of failure makes no difference: the panel speaks of the missing copy.
  if (failure) {
    return (
      <TextPanel title="No offline copy" text={NO_OFFLINE_COPY}>
        <ActionButton label="Try again" onPress={reloadLive} />
      </TextPanel>
    );
  }
  // Waits until loading is over, so that the advice to sync does not flash up while members may
  // still arrive.
  if (isPartial && !isLoading) return <Note text={INCOMPLETE_COPY} />;
  // A search takes precedence over the segment, so the text names the segment only when the box is
  // empty.
  const text = isLoading ? LOADING : query ? "No members match this search." : `No members in ${memberSegments[segment].place}.`;
  return <Note text={text} />;
}

export const NO_OFFLINE_COPY = "This phone has no saved copy for this gym yet. Sync once online before browsing members offline.";

/**
 * branchesToCome holds a height of 44 while branch chips are expected, so that the list moves less
 * when they appear.
 */
const styles = StyleSheet.create({
  branchesToCome: { height: 44 },
  empty: { paddingTop: spacingTokens.md },
});
