/*
 * Loads the team once and spreads it over four panels: branches, measurements, staff and
 * invitations. A changed branch is written into the loaded data, so the staff panel, which gets
 * the same branch list, sees it too. Branches and invitations share one message slot, where the
 * newer text replaces the older.
 */
import { useState } from "react";
import type { ManagedBranch } from "@/features/team/branches/branch-rules";
import { BranchesPanel } from "@/features/team/branches/branches-panel";
import { PendingInvitationsPanel } from "@/features/team/invitations/pending-invitations-panel";
import { StatusLine } from "@/ui/blocks/status-line";
import { OnlineGate } from "@/ui/loading/online-gate";
import { ThemedText } from "@/ui/text/themed-text";
import { MeasurementsPanel } from "./measurements-panel";
import { StaffPanel } from "./staff-panel";
import { useTeam } from "./use-team";

/** The owner's workplace: branches, people and who may do what. */
export function OwnerTeamSection({ businessId }: { businessId: string }) {
  const query = useTeam(businessId);
  // Swaps in the answered branch by its id and leaves the other branches and the rest of the team
  // as they are. The order is kept, and a branch whose id is not in the list is not added.
  const takeOver = (branch: ManagedBranch) =>
    query.amend(({ branchAdmin, ...team }) => ({
      ...team,
      branchAdmin: { branches: branchAdmin.branches.map((one) => (one.id === branch.id ? branch : one)) },
    }));
  /** An invitation was announced by its form. */
  const [message, setMessage] = useState<{ text: string; announced: boolean } | null>(null);
  return (
    <OnlineGate state={query} what="the team roster" section="Team management">
      {({ list, branchAdmin, invitations, measurement }) => (
        <>
          <BranchesPanel
            branches={branchAdmin.branches}
            businessId={businessId}
            onAnswer={takeOver}
            onChanged={(text) => setMessage({ text, announced: false })}
          />
          <MeasurementsPanel rows={measurement.permissions} businessId={businessId} />
          {message?.announced ? (
            <ThemedText kind="body" tone="muted">
              {message.text}
            </ThemedText>
          ) : (
            <StatusLine message={message?.text} />
          )}
          <StaffPanel assignments={list.assignments} branches={branchAdmin.branches} businessId={businessId} />
          <PendingInvitationsPanel invitations={invitations.invitations} businessId={businessId} onInvited={(text) => setMessage({ text, announced: true })} />
        </>
      )}
    </OnlineGate>
  );
}
