/*
 * Draws the inputs that tell how money moved and what proves it, on a draft that the caller owns.
 * Each input reports just its own field through `change`, and the caller merges it into the draft
 * that comes back as a prop. The method decides which proof is asked for: a drawer movement for
 * cash, a source and three references for the rest. The paid-back form puts an amount above the
 * same inputs.
 */
import type { ReactNode } from "react";
import { FinanceField } from "@/features/finance/kit/fields/finance-field";
import { MoneyTimeFields } from "@/features/finance/kit/fields/money-time-fields";
import { Choices } from "@/ui/forms/choices";
import { DrawerMovement } from "./drawer-movement";
import { SUPPLIER_EVIDENCE_KINDS, SUPPLIER_MONEY_METHODS } from "./supplier-tables";
import type { Drawer } from "./use-drawer";
import type { MoneyDraft } from "./verified-money";

type VerifiedMoneyFieldsProps = {
  draft: MoneyDraft;
  /**
   * Gets only the fields that changed, so the caller must merge and not replace. `changeMoney`
   * does so and also empties the chosen movement when the part names a cash session.
   */
  change: (change: Partial<MoneyDraft>) => void;
  /** Stands between the choice of the method and the time. */
  children?: ReactNode;
  drawer: Drawer;
};

/** How money moved, when, and what proves it. */
export function VerifiedMoneyFields({ draft, change, children, drawer }: VerifiedMoneyFieldsProps) {
  // Switching to cash takes the evidence inputs off the screen but leaves their texts in the
  // draft, so they are there again after switching back. `proofOf` sends null for them while the
  // method is cash.
  return (
    <>
      <Choices ground="panel" name="Payment method" options={SUPPLIER_MONEY_METHODS} selected={draft.method} onSelect={(method) => change({ method })} />
      {children}
      <MoneyTimeFields
        required
        dateText={draft.dateText}
        onDateChange={(dateText) => change({ dateText })}
        timeText={draft.timeText}
        onTimeChange={(timeText) => change({ timeText })}
      />
      {draft.method === "cash" ? (
        <DrawerMovement draft={draft} change={change} drawer={drawer} />
      ) : (
        <>
          <Choices
            ground="panel"
            name="Evidence source"
            options={SUPPLIER_EVIDENCE_KINDS}
            selected={draft.evidenceKind}
            onSelect={(evidenceKind) => change({ evidenceKind })}
          />
          <FinanceField
            label="Evidence reference"
            isReference
            value={draft.evidenceReference}
            onChangeText={(evidenceReference) => change({ evidenceReference })}
          />
          <FinanceField
            label="Account reference"
            isReference
            value={draft.accountReference}
            onChangeText={(accountReference) => change({ accountReference })}
          />
          <FinanceField
            label="External reference"
            isReference
            value={draft.externalReference}
            onChangeText={(externalReference) => change({ externalReference })}
          />
        </>
      )}
    </>
  );
}

/**
 * `amount` is the text as typed, not a number of minor units.
 */
type PaidBackDraft = MoneyDraft & { amount: string };

type PaidBackFieldsProps = {
  draft: PaidBackDraft;
  change: (change: Partial<PaidBackDraft>) => void;
  amountLabel: string;
  /** Of the record that the money settles, once one is chosen. */
  currency: string | undefined;
  drawer: Drawer;
};

/** How much of a credit or a claim was paid back, and what proves it. */
export function PaidBackFields({ draft, change, amountLabel, currency, drawer }: PaidBackFieldsProps) {
  // The same `change` serves both parts, since a part of a `MoneyDraft` is also a part of this
  // wider draft. Without a currency the amount has no hint.
  return (
    <>
      <FinanceField
        label={amountLabel}
        keyboard="decimal-pad"
        hint={currency ? `In ${currency}.` : undefined}
        value={draft.amount}
        onChangeText={(amount) => change({ amount })}
      />
      <VerifiedMoneyFields draft={draft} change={change} drawer={drawer} />
    </>
  );
}
