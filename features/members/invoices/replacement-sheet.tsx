/*
 * Leads the owner through replacing a voided invoice, with a tick required before issuing. The
 * steps run through the shared `review`: `startReview` records the period and the invoice,
 * `toggleConfirmed` sets the tick, and `issue` receives the voided invoice's id as the one to
 * replace. The result appears inside the sheet, while the section holds back its own notice as
 * long as a review is open.
 */
import type { LocalPeriod } from "@/data/local/readers";
import type { MemberInvoice } from "@/features/members/record/member-record";
import { ActionButton } from "@/ui/blocks/action-button";
import { ActionPair } from "@/ui/blocks/action-pair";
import { PinnedBar } from "@/ui/blocks/pinned-bar";
import { StatusLine } from "@/ui/blocks/status-line";
import { CheckRow } from "@/ui/forms/check-row";
import { TitledSheet } from "@/ui/sheets/titled-sheet";
import { ThemedText } from "@/ui/text/themed-text";
import { replacementCopy } from "./period-invoices";
import type { PeriodInvoicing } from "./use-period-invoicing";

type ReplacementSheetProps = { period: LocalPeriod; invoice: MemberInvoice; invoicing: PeriodInvoicing };

/** The way from a voided invoice to the one that takes its place. */
export function ReplacementSheet({ period, invoice, invoicing }: ReplacementSheetProps) {
  const { review, startReview, endReview, toggleConfirmed, isDisabled, issuingPeriodId, notice, issue } = invoicing;
  // Both ids must match. If the review was started for invoice "a" and the period's newest is now
  // "b", this sheet stays closed.
  const isOpen = review?.periodId === period.id && review.invoiceId === invoice.id;
  // `isOpen` comes first because it implies that `review` is not null, and because a tick given
  // for another invoice must not count here.
  const isConfirmed = isOpen && review.isConfirmed;
  // While this period is being issued, the sheet is marked busy and "Cancel" is disabled.
  const isIssuing = issuingPeriodId === period.id;
  return (
    <>
      <ActionButton label="Review replacement invoice" variant="quiet" disabled={isDisabled} onPress={() => startReview(period.id, invoice.id)} />
      <TitledSheet title="Replacement invoice" visible={isOpen} busy={isIssuing} onClose={endReview}>
        <ThemedText kind="body">{`Issue a new invoice linked to ${invoice.invoiceReference}? ${replacementCopy}`}</ThemedText>
        <CheckRow
          label="I confirm a separate replacement invoice for this membership period."
          checked={isConfirmed}
          disabled={isDisabled}
          onPress={toggleConfirmed}
        />
        <PinnedBar>
          <StatusLine message={notice?.text} />
          <ActionPair
            main={
              <ActionButton
                label={isIssuing ? "Issuing replacement…" : "Confirm and issue replacement"}
                disabled={isDisabled || !isConfirmed}
                onPress={() => issue(period, invoice.id)}
              />
            }
            other={<ActionButton label="Cancel" variant="quiet" disabled={isIssuing} onPress={endReview} />}
          />
        </PinnedBar>
      </TitledSheet>
    </>
  );
}
