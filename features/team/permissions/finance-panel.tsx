/*
 * Shows one person's finance powers, grouped by area in the order of financePermissionAreaOrder.
 * Outside edit mode it lists the capabilities found in the person's grants, each with the scope it
 * is held at. In edit mode it offers a tick for every capability of each area instead, provided
 * the role may hold finance powers. It keeps no state of its own: the ticks read and change the
 * shared edits object.
 */
import { Fragment } from "react";
import { financeAreaCapabilities } from "@/contracts/team/finance-capability-keys";
import { financeCapabilityLabel } from "@/features/finance/kit/finance-capabilities";
import { type BranchRef, branchScopeName, type FinanceGrantRecord, type TeamAssignment } from "@/features/team/model/permission-model";
import { canHoldFinanceCapabilities, financePermissionAreaOrder } from "@/features/team/model/permission-tables";
import { Panel } from "@/ui/blocks/panel";
import { Row } from "@/ui/blocks/row";
import { GroupHeading } from "@/ui/text/group-heading";
import { ThemedText } from "@/ui/text/themed-text";
import { PowerTick } from "./power-tick";
import type { PermissionEdits } from "./use-permission-edits";

type FinancePanelProps = {
  assignment: TeamAssignment;
  /** The person's grants in force. */
  grants: readonly FinanceGrantRecord[];
  branches: readonly BranchRef[];
  edits: PermissionEdits;
  scopeName: string;
};

/**
 * Used both as the panel's info text and, in edit mode, as the line that stands in for the missing
 * ticks.
 */
const ADMINS_ONLY = "Only an active admin can hold finance permissions.";

export function FinancePanel({ assignment, grants, branches, edits, scopeName }: FinancePanelProps) {
  const { isEditing } = edits;
  const mayHold = canHoldFinanceCapabilities(assignment.role);
  return (
    <Panel title="Finance" info={mayHold ? "Finance powers are granted per area. Only an active admin can hold one." : ADMINS_ONLY}>
      {isEditing && !mayHold ? (
        <ThemedText kind="body" tone="muted">
          {ADMINS_ONLY}
        </ThemedText>
      ) : null}
      {financePermissionAreaOrder.map((area) => {
        // Edit mode takes all keys of the area or none, depending on the role; read mode keeps the
        // keys with a grant. An area left with no keys is dropped together with its heading.
        const keys = financeAreaCapabilities[area].filter((key) => (isEditing ? mayHold : grants.some(({ capability }) => capability === key)));
        if (keys.length === 0) return null;
        return (
          <Fragment key={area}>
            <GroupHeading text={area} />
            {keys.map((capability) => {
              const label = financeCapabilityLabel(capability);
              if (isEditing) return <PowerTick key={capability} label={label} power={{ kind: "finance", capability }} edits={edits} scopeName={scopeName} />;
              const held = grants.find((grant) => grant.capability === capability);
              // The filter above guarantees a grant here in read mode. A null branchId is named as
              // all branches.
              return <Row key={capability} label={label} value={branchScopeName(held?.branchId ?? null, branches)} />;
            })}
          </Fragment>
        );
      })}
      {grants.length === 0 ? (
        <ThemedText kind="body" tone="muted">
          No finance grant is active.
        </ThemedText>
      ) : null}
    </Panel>
  );
}
