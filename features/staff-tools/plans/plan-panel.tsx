/*
 * Shows one plan of the catalogue as a panel, with its status, duration, price, coverage and the
 * actions that the viewer's rights allow. Offer switches and edits are passed up through
 * `actions`; the only state kept here is whether the price history is open. A plan without a
 * configured price is shown as such and can be given one, but has no offer switch.
 */
import { useState } from "react";
import type { PlanCapabilities } from "@/features/frame/role-rights";
import { Panel } from "@/ui/blocks/panel";
import { Pill } from "@/ui/blocks/status-chip";
import { WrapRow } from "@/ui/blocks/wrap-row";
import { InlineAction, InlineActions } from "@/ui/forms/inline-action";
import { formatDateTime } from "@/ui/text/display-dates";
import { Note } from "@/ui/text/note";
import { ThemedText } from "@/ui/text/themed-text";
import { type BranchName, coverageLabel, formatPriceMinor, type Plan, planKinds, planStatusLabel } from "./membership-plan-rules";
import { PlanHistory } from "./plan-history";

type PlanPanelProps = {
  plan: Plan;
  /** The catalogue's. */
  currency: string;
  /**
   * Passed to `coverageLabel`, which shows a count when some name is unknown.
   */
  nameOf: BranchName;
  /** For whoever may edit. */
  actions: { isSaving: boolean; isSwitching: boolean; onSwitchOffer: () => void; onEdit: () => void };
  businessId: string;
  /**
   * Three separate rights are read: `edit` and `history` each bring an action, and `historyReason`
   * adds the reasons to the history rows.
   */
  rights: PlanCapabilities;
};

export function PlanPanel({ plan, currency, nameOf, businessId, rights, actions }: PlanPanelProps) {
  // Held per panel, so several histories can be open together. Closing one unmounts `PlanHistory`,
  // and opening it again reads afresh.
  const [showsHistory, setShowsHistory] = useState(false);
  const history = showsHistory ? "Hide price history" : "Price history";
  // TypeScript narrows `plan` through this constant, so the price can be formatted below without a
  // test for null.
  const isConfigured = plan.state === "configured";
  return (
    <Panel title={plan.label}>
      <WrapRow>
        <Pill label={planStatusLabel(plan)} tone={isConfigured ? (plan.offered ? "success" : "warning") : "neutral"} />
        <Pill label={planKinds.find(({ kind }) => kind === plan.planKind)?.label ?? plan.planKind} />
      </WrapRow>
      <ThemedText kind="heading">{isConfigured ? formatPriceMinor(plan.priceMinor, plan.currency) : "No price recorded"}</ThemedText>
      <ThemedText kind="body">{coverageLabel(plan.scope, plan.branchIds, nameOf)}</ThemedText>
      {isConfigured && plan.currency !== currency ? (
        <ThemedText kind="label" tone="warning">{`Priced in ${plan.currency} · re-price in ${currency}`}</ThemedText>
      ) : null}
      <Note kind="caption" text={`Updated ${formatDateTime(plan.createdAt)}${plan.legacyDefault ? " · default plan" : ""}`} />
      <InlineActions>
        {rights.edit ? <EditActions plan={plan} {...actions} /> : null}
        {rights.history ? <InlineAction label={history} spokenLabel={`${history}: ${plan.label}`} onPress={() => setShowsHistory(!showsHistory)} /> : null}
      </InlineActions>
      {showsHistory ? <PlanHistory businessId={businessId} planId={plan.planId} showsReason={rights.historyReason} /> : null}
    </Panel>
  );
}

/**
 * `isSaving` changes the wording of the offer switch while `isSwitching` disables it, so the
 * switch can be locked without reading "Saving…". The edit action depends on neither.
 */
function EditActions({ plan, isSaving, isSwitching, onSwitchOffer, onEdit }: PlanPanelProps["actions"] & { plan: Plan }) {
  const isConfigured = plan.state === "configured";
  // Names what a press would do, the opposite of the current state. The spoken labels add the
  // plan's name, because the same actions recur on other panels.
  const offer = plan.offered ? "Stop offering" : "Offer this plan";
  const edit = isConfigured ? "Edit price" : "Set a price";
  return (
    <>
      {isConfigured ? (
        <InlineAction
          label={isSaving ? "Saving…" : offer}
          spokenLabel={`${isSaving ? "Saving…" : offer}: ${plan.label}`}
          disabled={isSwitching}
          onPress={onSwitchOffer}
        />
      ) : null}
      <InlineAction label={edit} spokenLabel={`${edit}: ${plan.label}`} onPress={onEdit} />
    </>
  );
}
