/*
 * Lays out the sheet of one open report: a line with its amounts, a WhatsApp button and a row of
 * tabs with one body mounted at a time. The props common to the tabs pass through untouched, while
 * the queue goes to the resolve tab alone and the close handler to the sheet. Switching tabs
 * unmounts the old body, so whatever it kept in useState, such as an unsent draft, is gone on
 * return.
 */
import { useState } from "react";
import { moneyMethodLabel } from "@/features/finance/kit/money-words";
import { FinanceSheet } from "@/features/finance/kit/records/finance-sheet";
import { Choices } from "@/ui/forms/choices";
import { formatMinorCurrency } from "@/ui/text/money-format";
import { ThemedText } from "@/ui/text/themed-text";
import { ConfirmForm } from "./confirm-form";
import { DuesWhatsappButton } from "./dues-whatsapp-button";
import { FollowUps } from "./follow-ups";
import { History } from "./history";
import type { PaymentReport } from "./payment-report";
import type { ReportTabProps } from "./report-tab-props";
import { ResolveForm } from "./resolve-form";

type ReportDetailProps = ReportTabProps & {
  /** All open reports, whatever the section's filter shows. */
  queue: readonly PaymentReport[];
  onClose: () => void;
};

/**
 * The literal values also form the type of the tab state. A new entry needs its own branch in the
 * markup below, or choosing it shows an empty body.
 */
const TABS = [
  { value: "confirm", label: "Confirm" },
  { value: "resolve", label: "Resolve" },
  { value: "follow-ups", label: "Follow-ups" },
  { value: "history", label: "History" },
] as const;

export function ReportDetail({ queue, onClose, ...props }: ReportDetailProps) {
  // Each newly mounted sheet starts on the confirm tab, including when another report is opened,
  // since the screen keys the sheet by report id.
  const [tab, setTab] = useState<(typeof TABS)[number]["value"]>("confirm");
  const { context, report } = props;
  const { memberName, acknowledgementReference, remainingAmountMinor, amountMinor, currency, method, receivingBranchName } = report;
  // Takes minor units and fixes the currency to the report's own, so both amounts in the line are
  // formatted alike.
  const money = (minor: number) => formatMinorCurrency(minor, currency);
  return (
    <FinanceSheet visible title={`${memberName} · ${acknowledgementReference}`} onClose={onClose}>
      <ThemedText kind="label">
        {`${money(remainingAmountMinor)} remaining of ${money(amountMinor)} · ${moneyMethodLabel(method)} · ${receivingBranchName}`}
      </ThemedText>
      <DuesWhatsappButton businessId={context.businessId} report={report} />
      <Choices name="What to do with this report" options={TABS} selected={tab} onSelect={setTab} />
      {tab === "confirm" ? <ConfirmForm {...props} /> : null}
      {tab === "resolve" ? <ResolveForm {...props} queue={queue} /> : null}
      {tab === "follow-ups" ? <FollowUps {...props} /> : null}
      {tab === "history" ? <History {...props} /> : null}
    </FinanceSheet>
  );
}
