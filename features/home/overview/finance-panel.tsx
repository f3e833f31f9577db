/*
 * Shows how many payment reports wait for confirmation and leads on to the finance screen. The two
 * reads are made by the caller and fail apart from each other: a failed queue takes the place of
 * the waiting line and offers a retry, a failed invoice read adds its own message. Messages about
 * a read appear just for those who may see its figures, while the button to finance stands in
 * either case.
 */
import { ActionButton } from "@/ui/blocks/action-button";
import { Panel } from "@/ui/blocks/panel";
import { StatusLine } from "@/ui/blocks/status-line";
import { ThemedText } from "@/ui/text/themed-text";
import { isUnanswered, type useMoneyReads } from "./use-money-reads";

type FinancePanelProps = { reads: Pick<ReturnType<typeof useMoneyReads>, "gate" | "queue" | "invoices">; onOpen: () => void };

export function FinancePanel({ reads: { gate, queue, invoices }, onOpen }: FinancePanelProps) {
  const { access } = gate;
  return (
    <Panel title="Finance" info={INFO}>
      {!access.paymentReports ? null : isUnanswered(queue) ? (
        <>
          <StatusLine tone="danger" message="The payment queue could not be loaded." />
          <ActionButton label="Retry the payment queue" variant="quiet" onPress={queue.reload} />
        </>
      ) : (
        <ThemedText kind="body">{waitingLine(queue.data?.reports.length)}</ThemedText>
      )}
      {access.outstanding && isUnanswered(invoices) ? <StatusLine tone="danger" message="Outstanding balances could not be loaded." /> : null}
      <ActionButton label="Open finance" variant="quiet" onPress={onOpen} />
    </Panel>
  );
}

const INFO = ["Money totals restate Tovrek records — not bank settlement.", "Pending reports never reduce a balance."];

/**
 * Undefined means that the queue has not answered yet and must stay apart from 0, which is an
 * answer. A test for a falsy count would say that nothing is waiting while the queue is still
 * being read.
 */
function waitingLine(count: number | undefined): string {
  if (count === undefined) return "Checking the payment queue…";
  if (count === 0) return "No payment reports are awaiting confirmation.";
  return count === 1 ? "1 report is awaiting confirmation." : `${count} reports are awaiting confirmation.`;
}
