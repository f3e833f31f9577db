import { useNavigation } from "expo-router";
import { useEffect, useState } from "react";
import { businessDateOf } from "@/data/local/business-date";
import { isLocalOptimisticId } from "@/data/outbox/local-rows";
import type { StaffRole } from "@/features/frame/role-tables";
import type { StaffSyncState } from "@/features/shell/sync/staff-sync";
import { LoadingBlock } from "@/ui/blocks/loading-block";
import { useFocusReload } from "@/ui/loading/focus-reload";
import { useLatest } from "@/ui/loading/latest";
import { type RefreshTask, runRefreshTasks } from "@/ui/loading/refresh-tasks";
import { ThemedText } from "@/ui/text/themed-text";
import { sharedStyles } from "@/ui/theme/shared-styles";
import { FailurePanel } from "./failure-panel";
import { MemberActions } from "./member-actions";
import { MemberHero } from "./member-hero";
import { MemberPanels } from "./member-panels";
import { useMemberRecord } from "./use-member-record";

type MemberDetailsProps = {
  accountId: string;
  businessId: string;
  memberId: string;
  sync: StaffSyncState | null;
  /** False when the copy on this phone stands in for the server. */
  online: boolean;
  role: StaffRole | null;
  onRefreshChange: (task: RefreshTask | null) => void;
};

export function MemberDetails({ accountId, businessId, memberId, sync, online, role, onRefreshChange }: MemberDetailsProps) {
  const navigation = useNavigation();
  const { record, isLoading, failure, sentAs, reloadLive, reload } = useMemberRecord({ accountId, businessId, memberId, snapshot: sync?.snapshot ?? null });
  const [photoVersion, setPhotoVersion] = useState(0);
  useFocusReload(() => {
    reload();
    sync?.refresh();
  });
  const refresh = useLatest(() => runRefreshTasks([() => sync?.refreshAsync(), reload]));
  useEffect(() => {
    onRefreshChange(() => refresh.current());
    return () => onRefreshChange(null);
  }, [onRefreshChange, refresh]);
  // A link made while the member waited to be sent goes on to the record that came of it. The router would change the link
  // of the screen in front, which may be another member's check-in.
  useEffect(() => {
    if (sentAs) navigation.setParams({ memberId: sentAs } as never);
  }, [navigation, sentAs]);

  if (!record) {
    if (isLoading || sentAs) return <LoadingBlock what="member details" />;
    return failure ? <FailurePanel kind={failure} title="Member details unavailable" onRetry={reloadLive} /> : null;
  }
  const { member, branches, isLive } = record;
  const notes = [
    online && !isLive && failure ? "Offline copy. Saves below stay on this phone until it is online." : null,
    online ? null : "Offline. Every save below stays on this phone until online.",
    isLocalOptimisticId(memberId) ? "Saved on this phone · will send when online. The member number is assigned when it is sent, unless one was typed." : null,
  ];
  return (
    <>
      <MemberHero
        businessId={businessId}
        member={member}
        homeBranch={branches.find(({ id }) => id === member.homeBranchId)?.name ?? null}
        photoVersion={photoVersion}
      />
      {notes.map((note) =>
        note ? (
          <ThemedText key={note} tone="muted" style={sharedStyles.note}>
            {note}
          </ThemedText>
        ) : null,
      )}
      <MemberActions businessId={businessId} member={member} />
      <MemberPanels
        accountId={accountId}
        businessId={businessId}
        memberId={memberId}
        role={role}
        online={online}
        record={record}
        today={businessDateOf(Date.now(), record.timezone)}
        onChanged={reloadLive}
        onPhotoChanged={() => setPhotoVersion((version) => version + 1)}
      />
    </>
  );
}
