/*
 * Shows one staff member to the owner and hosts the two forms that change the assignment.
 * StaffDetailScreen lets just the owner through, StaffDetailSection reads the team data and finds
 * the row by id, and StaffDetail draws the panels and sheets. A save travels back up: the form's
 * hook calls amend, which rewrites that row in the query's data, and the new row comes down again
 * as a prop. onSaved closes the sheet and leaves a sentence on the page.
 */
import { useState } from "react";
import { type OnlineTabContext, OnlineTabShell } from "@/features/shell/online-tab-shell";
import { homeBranchLabel, type TeamAssignment, teamRoleLabel } from "@/features/team/model/permission-model";
import { ActionButton } from "@/ui/blocks/action-button";
import { Panel } from "@/ui/blocks/panel";
import { Row } from "@/ui/blocks/row";
import { EmptyState, NoAccessState } from "@/ui/blocks/state-panels";
import { StatusLine } from "@/ui/blocks/status-line";
import { FormSheet } from "@/ui/forms/form-sheet";
import { OnlineGate } from "@/ui/loading/online-gate";
import { formatDateTime } from "@/ui/text/display-dates";
import { AccessPanel } from "./access-panel";
import { EndAssignmentForm } from "./end-assignment-form";
import { GrantsPanel } from "./grants-panel";
import { MoveBranchForm } from "./move-branch-form";
import { canEndAssignment, canMoveAssignment } from "./staff-detail-rules";
import type { EndProps } from "./use-assignment-writes";
import { type StaffDetailData, useStaffDetail } from "./use-staff-detail";

/** `businessId` is read by the shell. */
type StaffDetailScreenProps = { assignmentId: string; businessId?: string };

export function StaffDetailScreen({ assignmentId }: StaffDetailScreenProps) {
  return (
    <OnlineTabShell title="Staff member" intro="Access, home branch and the end of this assignment.">
      {({ accountId, businessId, role }) =>
        role === "owner" ? (
          <StaffDetailSection accountId={accountId} assignmentId={assignmentId} businessId={businessId} />
        ) : (
          <NoAccessState section="Team management" />
        )
      }
    </OnlineTabShell>
  );
}

type StaffDetailSectionProps = Pick<OnlineTabContext, "accountId" | "businessId"> & { assignmentId: string };

export function StaffDetailSection({ assignmentId, ...owner }: StaffDetailSectionProps) {
  const query = useStaffDetail(owner.businessId);
  // Replaces the matching row inside the query's data and keeps the other rows and lists as they
  // are. If the row is gone, no row changes.
  const amend: StaffDetailProps["amend"] = (change) =>
    query.amend(({ list, ...others }) => {
      const assignments = list.assignments.map((one) => (one.assignmentId === assignmentId ? change(one) : one));
      return { ...others, list: { ...list, assignments } };
    });
  return (
    <OnlineGate state={query} what="this staff member" section="Team management">
      {(data) => {
        // Looked up from the data at each render, so an amended row shows up here without state of
        // its own to keep in step.
        const assignment = data.list.assignments.find((one) => one.assignmentId === assignmentId);
        if (!assignment) return <EmptyState title="Staff member not found" detail="That staff assignment is not on this gym's roster any more." />;
        return <StaffDetail {...owner} assignment={assignment} amend={amend} data={data} />;
      }}
    </OnlineGate>
  );
}

type StaffDetailProps = Omit<StaffDetailSectionProps, "assignmentId"> & Pick<EndProps, "assignment" | "amend"> & { data: StaffDetailData };

function StaffDetail({ assignment, amend, data, ...owner }: StaffDetailProps) {
  const { businessId } = owner;
  // One value for both sheets, so they cannot be open together.
  const [sheet, setSheet] = useState<"move" | "end" | null>(null);
  // Set by the open form through onBusyChange, and handed to both sheets.
  const [busy, setBusy] = useState(false);
  // Kept here and not in the form, because a closed sheet drops its form and the sentence must
  // outlast it.
  const [result, setResult] = useState<string | null>(null);
  const open = (form: "move" | "end") => {
    // The sentence of an earlier save would otherwise stay on the page during a new attempt.
    setResult(null);
    setSheet(form);
  };
  const close = () => setSheet(null);
  const onSaved = (sentence: string) => {
    close();
    setResult(sentence);
  };
  // After an end, the amended status hides the access, move and end panels at once, while
  // identity, grants and the result stay.
  const { assignmentId, displayName, status } = assignment;
  // Somebody without a row in a permission list counts as not allowed: the lookups below fall back
  // to false.
  const isOwn = (row: { assignmentId: string }) => row.assignmentId === assignmentId;
  // What both forms share. accountId is passed on to the move form alone.
  const form = { assignment, amend, businessId, onBusyChange: setBusy, onSaved };
  return (
    <>
      <IdentityPanel assignment={assignment} />
      {status === "active" ? (
        <AccessPanel
          assignment={assignment}
          businessId={businessId}
          canRecord={data.measurement.permissions.find(isOwn)?.canRecord ?? false}
          canSend={data.announcement.permissions.find(isOwn)?.canSend ?? false}
        />
      ) : null}
      <GrantsPanel assignment={assignment} />
      {canMoveAssignment(assignment) ? (
        <Panel
          title="Home branch"
          info="A move re-scopes this person's branch grants to the new branch in one audited step. Business-wide grants stay where they are."
        >
          <ActionButton label="Move home branch" variant="quiet" onPress={() => open("move")} />
        </Panel>
      ) : null}
      {canEndAssignment(assignment) ? (
        <Panel
          title="End assignment"
          info="Ending removes their access immediately. The row and its history stay on the roster; it is refused while they hold an open cash session or a pending handover."
        >
          <ActionButton label="End assignment" variant="quiet" onPress={() => open("end")} />
        </Panel>
      ) : null}
      <StatusLine message={result} />
      <FormSheet
        visible={sheet === "move"}
        title="Move home branch"
        intro="The move is refused when the target is deactivated or when the person changed since this page loaded."
        busy={busy}
        onClose={close}
      >
        {sheet === "move" ? <MoveBranchForm {...form} {...owner} branches={data.branchAdmin.branches} /> : null}
      </FormSheet>
      <FormSheet visible={sheet === "end"} title={`End assignment for ${displayName}`} busy={busy} onClose={close}>
        {sheet === "end" ? <EndAssignmentForm {...form} /> : null}
      </FormSheet>
    </>
  );
}

/**
 * A status other than active reads as "Ended". The end time and reason have conditions of their
 * own and show when filled in, whatever the status says.
 */
function IdentityPanel({ assignment }: { assignment: TeamAssignment }) {
  const { displayName, role, status, startsAt, endsAt, endReason } = assignment;
  return (
    <Panel title={displayName}>
      <Row label="Role" value={teamRoleLabel(role)} />
      <Row label="Status" value={status === "active" ? "Active" : "Ended"} />
      <Row label="Home branch" value={homeBranchLabel(assignment)} />
      <Row label="Started" value={formatDateTime(startsAt)} />
      {endsAt ? <Row label="Ended" value={formatDateTime(endsAt)} /> : null}
      {endReason ? <Row label="End reason" value={endReason} /> : null}
    </Panel>
  );
}
