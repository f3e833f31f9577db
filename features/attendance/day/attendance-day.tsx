import { useState } from "react";
import type { ApiClient } from "@/api/staff-api";
import { historicalDateNote, liveUpdatesNote, pausedNote } from "@/features/attendance/attendance-notes";
import type { StaffRole } from "@/features/frame/role-rights";
import { Share, WrapRow } from "@/ui/blocks/wrap-row";
import { useHeld } from "@/ui/forms/use-held";
import { OnlineGate } from "@/ui/loading/online-gate";
import { useIsSheetOpen } from "@/ui/sheets/open-sheets";
import { Note } from "@/ui/text/note";
import { ThemedText } from "@/ui/text/themed-text";
import type { AttendanceBranch } from "./attendance-rights";
import { AttendanceToday } from "./attendance-today";
import { BranchBar, DaySteps, LiveSwitch } from "./day-controls";
import type { useVisitContext } from "./use-visit-context";

type AttendanceDayProps = {
  accountId: string;
  api: ApiClient;
  branches: readonly AttendanceBranch[];
  businessId: string;
  role: StaffRole;
} & ReturnType<typeof useVisitContext>;

/** One branch and one day at a time, of at least one branch. */
export function AttendanceDay({ accountId, api, branches, businessId, role, context, today }: AttendanceDayProps) {
  const isSheetOpen = useIsSheetOpen();
  const [chosenBranchId, setChosenBranchId] = useState<string | null>(null);
  // Until staff choose, the first one stays while it is open, or a visit there is being corrected. One that is new in the list takes no place.
  const [firstBranchId, setFirstBranchId] = useState(branches[0]?.id);
  const isFirstOpen = branches.some(({ id, status }) => id === firstBranchId && status === "active");
  if (!isFirstOpen && !isSheetOpen && firstBranchId !== branches[0]?.id) setFirstBranchId(branches[0]?.id);
  // Null follows the gym's date, though not from under a visit that is being corrected; a day that was stepped to stays.
  const [chosenDay, setChosenDay] = useState<string | null>(null);
  const [liveUpdates, setLiveUpdates] = useState(true);

  const followed = useHeld(today, isSheetOpen);
  const date = chosenDay ?? followed;
  const viewingToday = date === today;
  const branch = branches.find(({ id }) => id === (chosenBranchId ?? firstBranchId)) ?? branches[0];
  if (!branch) return null;
  return (
    <>
      <BranchBar branches={branches} branchId={branch.id} onSelect={setChosenBranchId} />
      <DaySteps date={date} today={today} onChange={setChosenDay} />
      {branch.status === "deactivated" ? (
        <ThemedText kind="label" tone="warning">
          This branch is closed. Its history stays visible here; new check-ins are refused.
        </ThemedText>
      ) : null}
      <WrapRow align="center">
        <Share least={190}>
          <Note kind="caption" text={viewingToday ? (liveUpdates ? liveUpdatesNote : pausedNote) : historicalDateNote} />
        </Share>
        {viewingToday ? <LiveSwitch on={liveUpdates} onChange={setLiveUpdates} /> : null}
      </WrapRow>
      <OnlineGate state={context} what="your staff assignment" section="Attendance">
        {(own) => (
          <AttendanceToday
            key={`${branch.id} ${date}`}
            accountId={accountId}
            api={api}
            branch={branch}
            branches={branches}
            businessId={businessId}
            context={own}
            date={date}
            liveUpdates={liveUpdates}
            role={role}
            today={today}
            viewingToday={viewingToday}
          />
        )}
      </OnlineGate>
    </>
  );
}
