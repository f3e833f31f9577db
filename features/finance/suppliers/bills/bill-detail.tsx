/*
 * Shows one supplier bill in a sheet: its figures, a choice of actions and the form for the chosen
 * one. useBillActions owns the draft, the selected panel, the history and the attempt frame, and
 * the components here only pass these on. While an attempt is held, it takes the place of the
 * figures and forms. Otherwise OpenPanel looks up the fields, permission and send handler that
 * belong to the selected panel.
 */
import { AttemptForm, HeldAttempt } from "@/features/finance/kit/attempt/attempt-form";
import { SendButton } from "@/features/finance/kit/attempt/send-button";
import { statusLabel, statusTone } from "@/features/finance/kit/money-words";
import { FinanceSheet } from "@/features/finance/kit/records/finance-sheet";
import { ListCard } from "@/features/finance/kit/records/list-card";
import { RecordRow } from "@/features/finance/kit/records/record-row";
import type { SupplierBill, SupplierPermissions } from "@/features/finance/suppliers/supplier-records";
import type { SupplierSection } from "@/features/finance/suppliers/use-suppliers-section";
import { Choices } from "@/ui/forms/choices";
import { formatMinorCurrency } from "@/ui/text/money-format";
import { Note } from "@/ui/text/note";
import { AdjustFields, BilledAmountFields, DisputeFields, ResolveFields } from "./bill-action-fields";
import { BillHistory } from "./bill-history";
import { billMeta } from "./bills-tab";
import { BILL_ACTION_PANELS, type BillActions, useBillActions } from "./use-bill-actions";

type BillDetailProps = { section: SupplierSection; bill: SupplierBill; permissions: SupplierPermissions };

/** One bill with its figures and everything that can be done about it. */
export function BillDetail({ section, bill, permissions }: BillDetailProps) {
  // From here on the figures and names come from actions.bill and not from the prop. Only the
  // sheet's title reads the prop directly.
  const actions = useBillActions(section, bill);
  // A held attempt hides the choice of action as well as the form, so no other action can be
  // started from this sheet until it is settled.
  const { frame, panel, choosePanel } = actions;
  return (
    <FinanceSheet title={bill.supplier.name} visible onClose={section.close}>
      {frame.form.attempt ? (
        <HeldAttempt action="Bill action" about={nameOf(actions.bill)} {...frame} />
      ) : (
        <>
          <BillFigures bill={actions.bill} />
          <Choices name="Action" options={BILL_ACTION_PANELS} selected={panel} onSelect={choosePanel} />
          <OpenPanel actions={actions} permissions={permissions} />
        </>
      )}
    </FinanceSheet>
  );
}

/**
 * Names the bill in the attempt texts by supplier, category and, if there is one, due day, because
 * a supplier can have several bills.
 */
const nameOf = (bill: SupplierBill) => `${bill.supplier.name}, ${billMeta(bill)}`;

/**
 * Null means that an amount is not known and is shown in words; a real 0 is formatted as money.
 * The disputed row appears only while some amount is in open dispute.
 */
function BillFigures({ bill }: { bill: SupplierBill }) {
  const { currency, status, effectiveAmountMinor, outstandingAmountMinor } = bill;
  const money = (minor: number) => formatMinorCurrency(minor, currency);
  return (
    <ListCard>
      <RecordRow
        title="Bill"
        meta={billMeta(bill)}
        value={effectiveAmountMinor === null ? "Amount unknown" : money(effectiveAmountMinor)}
        status={statusLabel(status)}
        statusTone={statusTone(status)}
      />
      <RecordRow title="Paid" value={money(bill.paidAmountMinor)} />
      <RecordRow title="Outstanding" value={outstandingAmountMinor === null ? "Unknown" : money(outstandingAmountMinor)} />
      {bill.disputedOpenAmountMinor > 0 ? <RecordRow title="Disputed" value={money(bill.disputedOpenAmountMinor)} /> : null}
    </ListCard>
  );
}

function OpenPanel({ actions, permissions }: { actions: BillActions; permissions: SupplierPermissions }) {
  const { panel, frame, history, bill, branchName, draft } = actions;
  // The history has no permission, fields or button, so it is handled first. Returning here also
  // narrows panel to the four keys of the table below.
  if (panel === "history") return <BillHistory history={history} />;
  // Keeps all that differs between the actions in one place; a new action panel needs an entry
  // here. Fields is capitalised because JSX would take a lowercase name for a plain element. Its
  // values are components defined at module level, so they stay the same between renders and the
  // inputs are not remounted while typing.
  const { allowed, Fields, button, press, amount } = {
    amount: {
      allowed: permissions.canRecordBill,
      Fields: BilledAmountFields,
      button: "Record billed amount",
      press: actions.recordAmount,
      amount: draft.billedAmount,
    },
    adjust: { allowed: permissions.canAdjustBill, Fields: AdjustFields, button: "Record adjustment", press: actions.adjust, amount: draft.revisedAmount },
    dispute: { allowed: permissions.canDisputeBill, Fields: DisputeFields, button: "Mark disputed", press: actions.dispute, amount: draft.disputedAmount },
    resolve: {
      allowed: permissions.canDisputeBill,
      Fields: ResolveFields,
      button: "Resolve dispute",
      press: actions.resolve,
      amount: draft.outcome === "supplier_agreement" ? draft.agreedAmount : undefined,
    },
  }[panel];
  // The choice of panels is not filtered by permission, so a panel can be opened and then shows
  // this note in place of its form. Disputing and resolving hang on the same permission.
  if (!allowed) {
    return <Note text="Not permitted by the server." />;
  }
  // Resolving with unchanged evidence involves no amount, so the send button gets no sum at all. A
  // blank text is different: an adjustment without an amount still passes a sum, with an empty
  // amount in it.
  const sum = amount === undefined ? undefined : { amount, currency: bill.currency, branch: branchName };
  return (
    <AttemptForm action="Bill action" about={nameOf(bill)} {...frame} button={<SendButton label={button} sum={sum} onPress={press} />}>
      <Fields actions={actions} />
    </AttemptForm>
  );
}
