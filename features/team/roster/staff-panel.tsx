/*
 * Shows the roster as figures and two lists, the active staff and those who ended, and opens a
 * person's permission page on a press. Figures and lists are both derived from the same
 * assignments on each render. Below the lists sits the sheet for revoking several permissions,
 * which keeps its own open and busy state and receives the active staff only.
 */
import { useRouter } from "expo-router";
import { useState } from "react";
import { BatchRevokeForm } from "@/features/team/batch/batch-revoke-form";
import type { BranchRef, TeamAssignment } from "@/features/team/model/permission-model";
import { Metric, Metrics } from "@/ui/blocks/metric";
import { Panel } from "@/ui/blocks/panel";
import { FormSheet } from "@/ui/forms/form-sheet";
import { InlineAction } from "@/ui/forms/inline-action";
import { GroupHeading } from "@/ui/text/group-heading";
import { useIsLargeText } from "@/ui/text/text-scale";
import { ThemedText } from "@/ui/text/themed-text";
import { type RosterCounts, rosterCounts, splitRoster } from "./roster-rules";
import { StaffRow } from "./staff-row";

/**
 * Shown in this order. The keys are checked against the counts type, so renaming a figure there
 * breaks the build here. The middle two are parts of the active figure and need not add up to it,
 * as a role without powers is in neither.
 */
const FIGURES: readonly [label: string, count: keyof RosterCounts][] = [
  ["Active staff", "active"],
  ["Owners and admins", "leaders"],
  ["Attendance staff", "attendance"],
  ["Ended", "ended"],
];

type StaffPanelProps = { assignments: readonly TeamAssignment[]; branches: readonly BranchRef[]; businessId: string };

/** Everybody who works here or left lately. */
export function StaffPanel({ assignments, branches, businessId }: StaffPanelProps) {
  const router = useRouter();
  // Read once for the panel and handed to each row.
  const isLargeText = useIsLargeText();
  const counts = rosterCounts(assignments);
  const { active, ended } = splitRoster(assignments);
  // Serves both lists, so people who have ended can be opened in the same way as active ones.
  const row = (assignment: TeamAssignment) => {
    const { assignmentId } = assignment;
    // The business travels along with the assignment, because the permission page is loaded for a
    // given business.
    const open = () => router.push({ pathname: "/staff/live/(tabs)/more/team/staff/[assignmentId]", params: { assignmentId, businessId } });
    return <StaffRow key={assignmentId} assignment={assignment} isLargeText={isLargeText} onPress={open} />;
  };
  return (
    <Panel
      title="Staff"
      info={[
        "Tap a staff member to change attendance, measurements, announcements and finance access.",
        "The roster itself is a summary: nothing is edited from this list.",
      ]}
    >
      <Metrics>
        {FIGURES.map(([label, count]) => (
          <Metric key={label} label={label} value={String(counts[count])} />
        ))}
      </Metrics>
      {active.length === 0 ? (
        <ThemedText kind="body" tone="muted">
          No active staff besides the owner yet.
        </ThemedText>
      ) : null}
      {active.map(row)}
      {ended.length > 0 ? <GroupHeading text="Recently ended" /> : null}
      {ended.map(row)}
      <RevokeSheet assignments={active} branches={branches} businessId={businessId} />
    </Panel>
  );
}

/**
 * Its assignments are already narrowed to active people by the panel above, so ended staff are not
 * offered for revoking.
 */
function RevokeSheet(props: StaffPanelProps) {
  // Also decides whether the form is mounted: closing the sheet discards the form with its state,
  // and the next opening starts afresh.
  const [isOpen, setIsOpen] = useState(false);
  // Kept here and not in the form, because the sheet around the form needs to know it as well. The
  // form reports changes through its callback.
  const [busy, setBusy] = useState(false);
  const close = () => setIsOpen(false);
  return (
    <>
      <InlineAction belowRows label="Revoke several permissions" onPress={() => setIsOpen(true)} />
      <FormSheet
        visible={isOpen}
        title="Revoke permissions"
        intro="Tick the attendance grants to revoke, review them, then confirm."
        busy={busy}
        onClose={close}
      >
        {isOpen ? <BatchRevokeForm {...props} busy={busy} onBusyChange={setBusy} onDone={close} /> : null}
      </FormSheet>
    </>
  );
}
