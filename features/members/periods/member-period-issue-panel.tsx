/*
 * Offers a sheet with the form for a new membership period, and says so when one has been
 * recorded. Roles that may not manage periods see nothing, and for an archived member a note
 * replaces the button. The state of the sheet is an object whose identity marks one opening, and
 * the callbacks given to the form belong to the opening they were made in.
 */
import { useState } from "react";
import type { LocalPeriod } from "@/data/local/readers";
import type { StaffRole } from "@/features/frame/role-rights";
import { ActionButton } from "@/ui/blocks/action-button";
import { Panel } from "@/ui/blocks/panel";
import { StatusLine } from "@/ui/blocks/status-line";
import { TitledSheet } from "@/ui/sheets/titled-sheet";
import { Note } from "@/ui/text/note";
import { PeriodIssueForm } from "./period-issue-form";
import { canManagePeriods, periodArchivedCopy } from "./period-rules";
import { forgetShownPeriod } from "./use-period-issue";

type MemberPeriodIssuePanelProps = {
  businessId: string;
  memberId: string;
  memberStatus: "active" | "archived";
  role: StaffRole | null;
  /** As the record shows them. */
  periods: readonly LocalPeriod[];
};

export function MemberPeriodIssuePanel({ memberStatus, role, periods, ...member }: MemberPeriodIssuePanelProps) {
  /** The open sheet, another one each time: a recording that outlives its sheet must not close the next one. */
  const [sheet, setSheet] = useState<object | null>(null);
  const [isRecorded, setIsRecorded] = useState(false);
  // Stands after the hooks, which must run on every render whatever the role is.
  if (!canManagePeriods(role)) return null;
  if (memberStatus === "archived") {
    return (
      <Panel title="Add a membership period">
        <Note text={periodArchivedCopy} />
      </Panel>
    );
  }
  // Also takes back the message of the last recording, which could otherwise be read as speaking
  // of the new one.
  const open = () => {
    forgetShownPeriod(member.memberId, periods);
    setIsRecorded(false);
    setSheet({});
  };
  // `sheet` is the opening this function was made for, `open` the one that is there now. If sheet
  // A was closed and B opened while A was still recording, A's callback finds B and leaves it
  // open.
  const close = () => setSheet((open) => (open === sheet ? null : open));
  // The message is set even if another sheet is open by then, since the period was recorded all
  // the same.
  const recorded = () => {
    close();
    setIsRecorded(true);
  };
  return (
    <>
      <ActionButton label="Issue membership period" variant="quiet" onPress={open} />
      {/* Said here, since the sheet has gone by then. */}
      <StatusLine message={isRecorded ? "Membership period recorded." : null} />
      <TitledSheet title="Issue membership period" visible={sheet !== null} onClose={close}>
        <PeriodIssueForm {...member} onClose={close} onRecorded={recorded} />
      </TitledSheet>
    </>
  );
}
