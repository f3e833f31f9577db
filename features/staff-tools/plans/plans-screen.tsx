/*
 * Lists the plans of a gym, offers the switches on them and opens one editor sheet for adding or
 * changing a plan. usePlans supplies the catalogue, the outcome sentence and the switch actions;
 * planCapabilities decides by role which controls appear. The sheet hands its results back in two
 * ways: a revision goes to takeOver, which puts it into the list, and the sentence of a successful
 * save goes to say, which shows it in the top panel.
 */
import { useState } from "react";
import { planCapabilities } from "@/features/frame/role-rights";
import { type OnlineTabContext, OnlineTabShell } from "@/features/shell/online-tab-shell";
import { ActionButton } from "@/ui/blocks/action-button";
import { OutcomeLine } from "@/ui/blocks/outcome-line";
import { Panel } from "@/ui/blocks/panel";
import { CheckRow } from "@/ui/forms/check-row";
import { OnlineGate } from "@/ui/loading/online-gate";
import { branchPlanControls, type Plan } from "./membership-plan-rules";
import { PlanEditorSheet } from "./plan-editor-sheet";
import { PlanPanel } from "./plan-panel";
import { usePlans } from "./use-plans";

/** What members can buy, at which price and for which branches. */
export function PlansScreen() {
  return (
    <OnlineTabShell title="Membership plans" intro="Prices and branch coverage for your plans.">
      {(context) => <PlansSection {...context} />}
    </OnlineTabShell>
  );
}

/**
 * Everyone who sees the panel gets this text; without the right to edit, a second sentence about
 * the owner follows it.
 */
const CATALOG = "Prices are catalog data. A change appends a revision and keeps the earlier price in history; invoices already issued never change.";

export function PlansSection({ accountId, businessId, role }: Pick<OnlineTabContext, "accountId" | "businessId" | "role">) {
  const { query, takeOver, status, say, clear, running, isSwitching, switchOffer, switchBranchPlans } = usePlans({ accountId, businessId });
  const rights = planCapabilities(role);
  /** Each opening has an editor of its own. */
  const [editor, setEditor] = useState<{ opening: number; visible: boolean; plan: Plan | null }>({ opening: 0, visible: false, plan: null });
  // Raises opening by one, and opening is the key of the sheet. Opening the same plan twice gives
  // keys 1 and 2, so React mounts a new sheet and nothing typed the first time is carried over.
  // The earlier outcome sentence is cleared as well.
  const open = (plan: Plan | null) => {
    clear();
    setEditor({ opening: editor.opening + 1, visible: true, plan });
  };
  // Turns off visible alone. Key and plan stay, so the sheet remains mounted with its content
  // while it hides, and it is replaced only at the next opening. The updater form matters because
  // a save may end long after the render that made this function.
  const close = () => setEditor((opened) => ({ ...opened, visible: false }));
  return (
    <OnlineGate state={query} what="the plan catalog" section="Plans">
      {({ list, branches }) => {
        // Gives undefined for a branch that is not in the list, so the components that receive it
        // must cope with a missing name.
        const nameOf = (branchId: string) => branches.find(({ id }) => id === branchId)?.name;
        const { editScope, toggle } = branchPlanControls(list);
        // A plan panel shows itself as saving only if the running subject is its own planId, while
        // isSwitching goes to every panel, since only one switch may run at a time.
        return (
          <>
            <Panel title="Plans and prices" info={rights.edit ? CATALOG : [CATALOG, "Only the gym owner can change plan prices and coverage."]}>
              <OutcomeLine {...status} />
              {rights.edit ? <ActionButton label="Add a named plan" onPress={() => open(null)} /> : null}
              {rights.edit && toggle ? (
                <CheckRow
                  label="Offer plans with branch coverage"
                  detail="Lets a plan cover one branch, selected branches or every branch."
                  checked={list.branchPlansEnabled}
                  disabled={isSwitching}
                  onPress={() => switchBranchPlans(list.branchPlansEnabled)}
                />
              ) : null}
            </Panel>
            {list.plans.map((plan) => (
              <PlanPanel
                key={plan.planId}
                plan={plan}
                currency={list.currency}
                nameOf={nameOf}
                businessId={businessId}
                rights={rights}
                actions={{ isSaving: running === plan.planId, isSwitching, onSwitchOffer: () => switchOffer(plan), onEdit: () => open(plan) }}
              />
            ))}
            <PlanEditorSheet
              key={editor.opening}
              visible={editor.visible}
              onClose={close}
              accountId={accountId}
              businessId={businessId}
              plan={editor.plan}
              list={list}
              onRevision={takeOver}
              branches={branches}
              nameOf={nameOf}
              editScope={editScope}
              onSaved={(text) => {
                // The sheet closes first, then the sentence goes to the outcome line in the panel
                // behind it.
                close();
                say(text);
              }}
            />
          </>
        );
      }}
    </OnlineGate>
  );
}
