/*
 * Brings a member's record to the screen and decides what stands there until it comes. A record
 * wins over everything else, so a failed reload leaves it in place and hands the failure to the
 * panels. It also shares the member's name and the means to amend the record with whatever is
 * rendered beneath it. A member added on this phone may be sent under another id, which the parent
 * learns through `onSent`.
 */
import { useLocalSearchParams } from "expo-router";
import { useEffect } from "react";
import { isLocalOptimisticId, outboxIdOf } from "@/data/outbox/local-rows";
import { keptCopy } from "@/data/outbox/outbox";
import { useKeptState } from "@/data/outbox/use-outbox";
import { TextPanel } from "@/features/frame/text-panel";
import { useBusinessToday } from "@/features/frame/use-business-today";
import type { StaffSyncState } from "@/features/shell/sync/staff-sync";
import { LoadingBlock } from "@/ui/blocks/loading-block";
import { StatusLine } from "@/ui/blocks/status-line";
import { useFocusReload } from "@/ui/loading/focus-reload";
import { MissingSave } from "@/ui/loading/missing-save";
import { runRefreshTasks } from "@/ui/loading/refresh-tasks";
import { useScreenRefreshSlot } from "@/ui/loading/screen-refresh";
import { MemberFailurePanel } from "./member-failure-panel";
import { MemberPanels } from "./member-panels";
import type { MemberPanelContext } from "./member-record";
import { OpenRecord } from "./open-record";
import { useMemberRecord } from "./use-member-record";
import type { ServerRecord } from "./use-server-record";

type MemberDetailsProps = Pick<MemberPanelContext, "accountId" | "businessId" | "memberId" | "online" | "role"> & {
  sync: StaffSyncState;
  server: ServerRecord;
  onSent: (sentAs: string) => void;
};

/** Reads the record and keeps it fresh. */
export function MemberDetails({ sync, server, onSent, ...access }: MemberDetailsProps) {
  const { accountId, businessId, memberId } = access;
  const { isNew } = useLocalSearchParams();
  const { record, isLoading, failure, sentAs, reloadLive, reloadSaved } = useMemberRecord({ accountId, businessId, memberId, snapshot: sync.snapshot, server });
  // Until the record is there its zone is unknown, and the day is that of UTC.
  const today = useBusinessToday(record?.timezone ?? "UTC");
  // Only a local id leads to an outbox entry. The hook is still called for other members, with
  // null, because hooks must run in the same order each time.
  const kept = useKeptState(access, isLocalOptimisticId(memberId) ? outboxIdOf(memberId) : null);
  // Coming back to the screen reads the saved copy and starts a sync; the live reload is left to
  // the screen's own refresh below.
  useFocusReload(() => {
    reloadSaved();
    sync.refresh();
  });
  useScreenRefreshSlot({ reload: () => runRefreshTasks([sync.refreshAsync, reloadLive, reloadSaved]) });
  useEffect(() => {
    // Once the parent has taken over the new id the two are equal, and it is not told again.
    if (sentAs && sentAs !== memberId) onSent(sentAs);
  }, [onSent, sentAs, memberId]);

  if (record)
    return (
      <OpenRecord value={{ memberName: record.member.displayName, amend: server.amend }}>
        <MissingSave isMissing={server.lacksSave} />
        <MemberPanels {...access} record={record} failure={failure} kept={kept} today={today} />
      </OpenRecord>
    );
  // With `sentAs` set the member is already on the way to another id, so this is a wait and not a
  // failure.
  if (isLoading || sentAs) return <LoadingBlock what="member details" />;
  // Must come before the failure: a member who still waits on this phone gets the text for the
  // state of that entry.
  if (isLocalOptimisticId(memberId)) return <TextPanel title="New member" text={keptCopy(kept)} />;
  if (!failure) return null;
  return (
    <>
      {/* Whoever has just added them would take the failure for that of the save, and add them once more. */}
      <StatusLine message={isNew ? "The member was added. The record shows here as soon as it can be loaded." : null} />
      <MemberFailurePanel mainAction="retry" kind={failure} title="Member details unavailable" onRetry={reloadLive} />
    </>
  );
}
