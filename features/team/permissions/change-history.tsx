/*
 * Shows a person's finance grants, active and revoked, and below them the attendance grants in
 * force. The two lists have different sources: finance records come in as their own property,
 * attendance grants are read from the assignment. Neither is filtered or sorted here, so both
 * appear in the order in which they are passed.
 */
import { financeCapabilityLabel } from "@/features/finance/kit/finance-capabilities";
import { type BranchRef, branchScopeName, type FinanceGrantRecord, grantScopeLabel, type TeamAssignment } from "@/features/team/model/permission-model";
import { teamCapabilityLabel } from "@/features/team/model/permission-tables";
import { ResultLine } from "@/features/team/result-line";
import { Panel } from "@/ui/blocks/panel";
import { formatDateTime } from "@/ui/text/display-dates";
import { GroupHeading } from "@/ui/text/group-heading";
import { ThemedText } from "@/ui/text/themed-text";

type ChangeHistoryProps = {
  assignment: TeamAssignment;
  /** Of this person, also revoked ones. */
  financeGrants: readonly FinanceGrantRecord[];
  /**
   * Needed for the finance records, whose branch is named by looking up its id. Attendance grants
   * bring their branch name along.
   */
  branches: readonly BranchRef[];
};

/**
 * The pill of a finance grant follows its status: whatever is not "active" reads "Revoked".
 */
export function ChangeHistory({ assignment, financeGrants, branches }: ChangeHistoryProps) {
  return (
    <Panel title="Change history" info="Measurements and announcements are switches, so their history is not kept in this list.">
      <GroupHeading text="Finance grants" />
      {financeGrants.length === 0 ? (
        <ThemedText kind="body" tone="muted">
          No finance grant was ever recorded.
        </ThemedText>
      ) : (
        financeGrants.map((grant) => (
          <ResultLine
            key={grant.id}
            label={grant.status === "active" ? "Active" : "Revoked"}
            tone={grant.status === "active" ? "success" : "neutral"}
            text={financeGrantText(grant, branches)}
          />
        ))
      )}
      <GroupHeading text="Attendance grants" />
      {assignment.staffCapabilities.length === 0 ? (
        <ThemedText kind="body" tone="muted">
          No attendance grant is active.
        </ThemedText>
      ) : (
        assignment.staffCapabilities.map((grant) => (
          <ThemedText key={grant.id} kind="label" tone="muted">
            {`${teamCapabilityLabel(grant.capability)} · ${grantScopeLabel(grant)} · granted ${formatDateTime(grant.grantedAt)}`}
          </ThemedText>
        ))
      )}
    </Panel>
  );
}

/**
 * The revocation is added whenever the record has a date for it, whatever its status says. A grant
 * for null reads "All branches", and one for a branch that is not in the list reads "Branch" with
 * the start of its id.
 */
function financeGrantText({ capability, branchId, grantedAt, revokedAt }: FinanceGrantRecord, branches: readonly BranchRef[]): string {
  const granted = `${financeCapabilityLabel(capability)} · ${branchScopeName(branchId, branches)} · granted ${formatDateTime(grantedAt)}`;
  return revokedAt ? `${granted} · revoked ${formatDateTime(revokedAt)}` : granted;
}
