import { Fragment, memo, useCallback, useDeferredValue, useMemo, useState } from "react";
import type { TeamAssignment } from "@/features/team/model/permission-model";
import { branchScopeName } from "@/features/team/model/permission-model";
import { teamCapabilityLabel } from "@/features/team/model/permission-tables";
import { ActionButton } from "@/ui/blocks/action-button";
import { PinnedBar } from "@/ui/blocks/pinned-bar";
import { StatusLine } from "@/ui/blocks/status-line";
import { CheckRow } from "@/ui/forms/check-row";
import { ThemedText } from "@/ui/text/themed-text";
import { BatchResults } from "./batch-results";
import { describeRosterGrant, type RosterGrant, rosterGrants } from "./batch-rules";
import { type BatchHost, useBatchRevoke } from "./use-batch";

type BatchRevokeFormProps = BatchHost & {
  /** Of the people at work. */
  assignments: readonly TeamAssignment[];
  onDone: () => void;
};

const RESULT_LABELS = { applied: "Revoked", already: "Already gone", refused: "Refused" };
const FIRST_DRAWN = 5;

/** Takes attendance grants back from anybody on the roster. */
export function BatchRevokeForm({ assignments, onDone, ...host }: BatchRevokeFormProps) {
  const { branches, busy } = host;
  const [chosen, setChosen] = useState<readonly string[]>([]);
  const [isReviewing, setIsReviewing] = useState(false);
  const { result, revoke } = useBatchRevoke(host);
  const people = useMemo(() => rosterGrants(assignments), [assignments]);
  const first = useMemo(() => people.slice(0, FIRST_DRAWN), [people]);
  // A large team has hundreds of rows: the sheet opens with the first of them.
  const drawn = useDeferredValue(people, first);
  const toggle = useCallback((id: string) => setChosen((held) => (held.includes(id) ? held.filter((other) => other !== id) : [...held, id])), []);

  if (result) return <BatchResults result={result} labels={RESULT_LABELS} onDone={onDone} />;
  if (isReviewing) {
    const grants = people.flatMap((person) => person.grants).filter(({ grantId }) => chosen.includes(grantId));
    return (
      <>
        <ThemedText kind="body" strong>
          {`${countedPermissions(grants.length)} to revoke`}
        </ThemedText>
        {grants.map((grant) => (
          <ThemedText key={grant.grantId} kind="body">
            {`Revoke · ${describeRosterGrant(grant, branches)}`}
          </ThemedText>
        ))}
        <ThemedText kind="body" tone="muted">
          Revoking removes the power now. The grant stays in the change history.
        </ThemedText>
        <ActionButton label={busy ? "Applying…" : `Revoke ${grants.length}`} disabled={busy || grants.length === 0} onPress={() => revoke(grants)} />
        <ActionButton label="Back to choosing" variant="quiet" disabled={busy} onPress={() => setIsReviewing(false)} />
      </>
    );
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
      {drawn.map(({ assignmentId, displayName, grants }) => (
        <Fragment key={assignmentId}>
          <ThemedText kind="label" tone="muted">
            {displayName}
          </ThemedText>
          {grants.map((grant) => (
            <GrantTick
              key={grant.grantId}
              grant={grant}
              scopeName={branchScopeName(grant.branchId, branches)}
              checked={chosen.includes(grant.grantId)}
              disabled={busy}
              onToggle={toggle}
            />
          ))}
        </Fragment>
      ))}
      <PinnedBar>
        {chosen.length > 0 ? <StatusLine message={`${countedPermissions(chosen.length)} chosen.`} /> : null}
        <ActionButton label="Review revokes" disabled={busy || chosen.length === 0} onPress={() => setIsReviewing(true)} />
      </PinnedBar>
    </>
  );
}

type GrantTickProps = { grant: RosterGrant; scopeName: string; checked: boolean; disabled: boolean; onToggle: (grantId: string) => void };

/** One tick redraws one row. */
const GrantTick = memo(function GrantTick({ grant, scopeName, checked, disabled, onToggle }: GrantTickProps) {
  const label = teamCapabilityLabel(grant.capability);
  return (
    <CheckRow
      label={label}
      spokenLabel={`${grant.displayName}: ${label} — ${scopeName}`}
      detail={scopeName}
      checked={checked}
      disabled={disabled}
      onPress={() => onToggle(grant.grantId)}
    />
  );
});

function countedPermissions(count: number): string {
  return `${count} ${count === 1 ? "permission" : "permissions"}`;
}
