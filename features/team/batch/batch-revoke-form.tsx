/*
 * Lets the user tick grants across the whole roster, review them and revoke them as one batch.
 * Like the grant form it goes from choosing to review to results, and a result hides the other two
 * views. Only grant ids are kept as the choice; the grants themselves are looked up again in the
 * current assignments whenever the review is drawn. The list and the review thus show the same
 * roster data.
 */
import { useState } from "react";
import type { TeamAssignment } from "@/features/team/model/permission-model";
import { ActionButton } from "@/ui/blocks/action-button";
import { ActionPair } from "@/ui/blocks/action-pair";
import { PinnedBar, Revealed } from "@/ui/blocks/pinned-bar";
import { StatusLine } from "@/ui/blocks/status-line";
import { toggled } from "@/ui/forms/toggled";
import { ThemedText } from "@/ui/text/themed-text";
import { BatchResults } from "./batch-results";
import { describeRosterGrant, type RosterGrant, rosterGrants } from "./batch-rules";
import { RosterGrantList } from "./roster-grant-list";
import { type BatchHost, useBatchRevoke } from "./use-batch";

type BatchRevokeFormProps = BatchHost & {
  /** Of the people at work. */
  assignments: readonly TeamAssignment[];
  onDone: () => void;
};

/**
 * Already gone covers a grant that someone else revoked first as well as one that is not found,
 * see batchRevokeFailure.
 */
const RESULT_LABELS = { applied: "Revoked", already: "Already gone", refused: "Refused" };

/** Takes attendance grants back from anybody on the roster. */
export function BatchRevokeForm({ assignments, onDone, ...host }: BatchRevokeFormProps) {
  const { branches, busy } = host;
  // Ids rather than grant objects, because rosterGrants builds new objects on each render and a
  // comparison by identity would fail.
  const [chosen, setChosen] = useState<readonly string[]>([]);
  const [isReviewing, setIsReviewing] = useState(false);
  const { result, revoke } = useBatchRevoke(host);
  const people = rosterGrants(assignments);
  // Works from the state before it, so two quick ticks in a row both count.
  const toggle = (id: string) => setChosen((before) => toggled(before, id));

  // Comes before the review check, since isReviewing is still true when the batch ends.
  if (result) return <BatchResults result={result} labels={RESULT_LABELS} onDone={onDone} />;
  if (isReviewing) {
    // Keeps the order of the roster, not of the ticks: ticking Ben's grant and then Asha's still
    // lists Asha first if she stands first. An id whose grant has left the roster since it was
    // ticked finds no match and is not sent.
    const grants = people.flatMap((person) => person.grants).filter(({ grantId }) => chosen.includes(grantId));
    // The same grants that the review lists are sent, so nothing is revoked that was not shown.
    return <RevokeReview grants={grants} branches={branches} busy={busy} onApply={() => revoke(grants)} onBack={() => setIsReviewing(false)} />;
  }
  return (
    <>
      <ThemedText kind="body" tone="muted">
        Tick the attendance grants to revoke. Only active grants are listed.
      </ThemedText>
      {people.length === 0 ? (
        <ThemedText kind="body" tone="muted">
          No active attendance grant is on the roster.
        </ThemedText>
      ) : null}
      <RosterGrantList people={people} branches={branches} chosen={chosen} disabled={busy} onToggle={toggle} />
      <PinnedBar>
        {chosen.length > 0 ? <StatusLine message={`${countedPermissions(chosen.length)} chosen.`} /> : null}
        <ActionButton label="Review revokes" disabled={busy || chosen.length === 0} onPress={() => setIsReviewing(true)} />
      </PinnedBar>
    </>
  );
}

type RevokeReviewProps = Pick<BatchHost, "branches" | "busy"> & { grants: readonly RosterGrant[]; onApply: () => void; onBack: () => void };

/**
 * The list may become empty while the review is open, when a reload removes the chosen grants. The
 * button is then disabled, so no empty batch starts.
 */
function RevokeReview({ grants, branches, busy, onApply, onBack }: RevokeReviewProps) {
  return (
    <>
      <Revealed>
        <ThemedText kind="body" strong aria-live="polite">
          {`${countedPermissions(grants.length)} to revoke`}
        </ThemedText>
      </Revealed>
      {grants.map((grant) => (
        <ThemedText key={grant.grantId} kind="body">
          {`Revoke · ${describeRosterGrant(grant, branches)}`}
        </ThemedText>
      ))}
      <ThemedText kind="body" tone="muted">
        Revoking removes the power now. The grant stays in the change history.
      </ThemedText>
      <PinnedBar>
        <ActionPair
          main={<ActionButton label={busy ? "Applying…" : `Revoke ${grants.length}`} disabled={busy || grants.length === 0} onPress={onApply} />}
          other={<ActionButton label="Back to choosing" variant="quiet" disabled={busy} onPress={onBack} />}
        />
      </PinnedBar>
    </>
  );
}

function countedPermissions(count: number): string {
  return `${count} ${count === 1 ? "permission" : "permissions"}`;
}
