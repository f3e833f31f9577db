/*
 * Lets the user tick permissions and scopes, review the combinations that are still missing, and
 * send them as one batch. The form moves through three views: choosing, review and results, where
 * a result takes precedence over the review flag. The choices live in the form's state, while the
 * plan is derived from them and the assignment on each render, so the counts, the review and what
 * is sent come from the same calculation. Going back from the review keeps the ticks.
 */
import { Fragment, useState } from "react";
import { View } from "react-native";
import type { StaffCapability } from "@/contracts/team/staff-tiers";
import type { GrantScope, TeamAssignment } from "@/features/team/model/permission-model";
import { teamCapabilityLabel } from "@/features/team/model/permission-tables";
import { ActionButton } from "@/ui/blocks/action-button";
import { ActionPair } from "@/ui/blocks/action-pair";
import { PinnedBar, Revealed } from "@/ui/blocks/pinned-bar";
import { StatusLine } from "@/ui/blocks/status-line";
import { CheckRow } from "@/ui/forms/check-row";
import { ChipScroller } from "@/ui/forms/chip-rows";
import { OptionChip } from "@/ui/forms/option-chip";
import { toggled } from "@/ui/forms/toggled";
import { GroupHeading } from "@/ui/text/group-heading";
import { ThemedText } from "@/ui/text/themed-text";
import { BatchResults } from "./batch-results";
import { type BatchGrantItem, batchGrantKey, batchGroupsForRole, describeBatchGrantItem, planBatchGrant } from "./batch-rules";
import { type BatchHost, useBatchGrant } from "./use-batch";

/**
 * Everything but onDone is handed on to useBatchGrant, so the assignment and the host's fields
 * must stay in the rest props.
 */
type BatchGrantFormProps = BatchHost & { assignment: TeamAssignment; onDone: () => void };

/**
 * The words for each batch outcome. Already active is kept apart from refused, because the person
 * holds the grant either way.
 */
const RESULT_LABELS = { applied: "Granted", already: "Already active", refused: "Refused" };

/** Grants several attendance powers at several scopes to one person. */
export function BatchGrantForm({ onDone, ...props }: BatchGrantFormProps) {
  const { assignment, branches, busy } = props;
  const [capabilities, setCapabilities] = useState<readonly StaffCapability[]>([]);
  // Null stands for the whole business and is ticked at the start. It is a scope like the others:
  // ticking a branch as well keeps it, and both are planned.
  const [scopes, setScopes] = useState<readonly GrantScope[]>([null]);
  const [isReviewing, setIsReviewing] = useState(false);
  const { result, grant } = useBatchGrant(props);
  // Planned anew after each reload, so that a grant that came to be held meanwhile is not sent.
  const plan = planBatchGrant({ assignment, capabilities, scopes });

  // The early returns must stay below the hooks above, since React needs the same hooks in the
  // same order on each render.
  if (result) {
    // Handed over on every result, but BatchResults shows it only when some items were left
    // unsent.
    const stopNote = "The batch stopped after an access problem; the remaining grants were not sent. Reopen this sheet to continue.";
    return <BatchResults result={result} labels={RESULT_LABELS} stopNote={stopNote} onDone={onDone} />;
  }
  if (isReviewing) {
    // The review gets the live plan, not a copy from when it was opened. If a reload shows that
    // one of three grants is now held, the list shrinks to two, and onApply sends those two.
    return <GrantReview {...plan} branches={branches} busy={busy} onApply={() => grant(plan)} onBack={() => setIsReviewing(false)} />;
  }
  // Empty for a role that may hold none of the grouped capabilities. The form then explains why
  // there is nothing to tick, and the review button stays disabled because the plan has no items.
  const groups = batchGroupsForRole(assignment.role);
  // The null id is the same value that GrantScope uses for the whole business, so the chip's id
  // can go into the scopes unchanged.
  const scopeChips = [{ id: null, name: "All branches" }, ...branches];
  return (
    <>
      <ThemedText kind="body" tone="muted">
        Pick permissions, then where they apply.
      </ThemedText>
      {groups.length === 0 ? (
        <ThemedText kind="body" tone="muted">
          This staff member’s role cannot hold any attendance permission. Only reception and admin assignments can.
        </ThemedText>
      ) : null}
      {groups.map((group) => (
        <Fragment key={group.id}>
          <GroupHeading text={group.label} />
          {group.capabilities.map((capability) => (
            <CheckRow
              key={capability}
              label={teamCapabilityLabel(capability)}
              checked={capabilities.includes(capability)}
              disabled={busy}
              onPress={() => setCapabilities((before) => toggled(before, capability))}
            />
          ))}
        </Fragment>
      ))}
      <GroupHeading text="Where they apply" />
      <View role="group" aria-label="Where they apply">
        <ChipScroller>
          {scopeChips.map(({ id, name }) => (
            <OptionChip
              key={id}
              role="checkbox"
              label={name}
              selected={scopes.includes(id)}
              disabled={busy}
              onPress={() => setScopes((before) => toggled(before, id))}
            />
          ))}
        </ChipScroller>
      </View>
      {scopes.length === 0 ? (
        <ThemedText kind="body" tone="muted">
          Choose at least one scope: the whole business or one branch.
        </ThemedText>
      ) : null}
      <PinnedBar>
        {capabilities.length > 0 && scopes.length > 0 ? (
          <StatusLine
            message={`${counted(capabilities.length, "permission")} × ${counted(scopes.length, "scope")} → ${plan.items.length} to send, ${plan.alreadyHeld.length} already active.`}
          />
        ) : null}
        <ActionButton label="Review grants" disabled={busy || plan.items.length === 0} onPress={() => setIsReviewing(true)} />
      </PinnedBar>
    </>
  );
}

type GrantReviewProps = Pick<BatchHost, "branches" | "busy"> & {
  /**
   * What onApply will send. Together with alreadyHeld it makes up every chosen pair: 2 permissions
   * at 2 scopes are 4 pairs, so with one held there are 3 items.
   */
  items: readonly BatchGrantItem[];
  alreadyHeld: readonly BatchGrantItem[];
  onApply: () => void;
  onBack: () => void;
};

function GrantReview({ items, alreadyHeld, branches, busy, onApply, onBack }: GrantReviewProps) {
  // The form does not open the review with an empty plan, but a reload can empty it while the
  // review is open. The button is then disabled and a status line gives the reason.
  const isEmpty = items.length === 0;
  const grants = counted(items.length, "grant");
  return (
    <>
      <Revealed>
        <ThemedText kind="body" strong aria-live="polite">
          {isEmpty ? "Nothing will be sent" : `${grants} to apply`}
        </ThemedText>
      </Revealed>
      {items.map((item) => (
        <ThemedText key={batchGrantKey(item)} kind="body">
          {`Grant · ${describeBatchGrantItem(item, branches)}`}
        </ThemedText>
      ))}
      {alreadyHeld.length > 0 ? (
        <ThemedText kind="body" tone="muted">
          {`${alreadyHeld.length} already active at that scope (not sent).`}
        </ThemedText>
      ) : null}
      <PinnedBar>
        <ActionPair
          main={<ActionButton label={busy ? "Applying…" : isEmpty ? "Apply grants" : `Apply ${grants}`} disabled={busy || isEmpty} onPress={onApply} />}
          other={<ActionButton label="Back to choosing" variant="quiet" disabled={busy} onPress={onBack} />}
        />
      </PinnedBar>
      {isEmpty ? <StatusLine message="Every chosen permission is already active, so nothing will be sent." /> : null}
    </>
  );
}

/**
 * Adds a plain s for any count but 1, zero included: 0 grants, 1 grant, 2 grants. It suits only
 * nouns with a regular plural.
 */
function counted(count: number, noun: string): string {
  return `${count} ${noun}${count === 1 ? "" : "s"}`;
}
