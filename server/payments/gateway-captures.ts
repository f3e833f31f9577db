import { randomBytes } from "node:crypto";
import type { CurrencyCode } from "@/contracts/fields/currency-codes";
import { type GatewayCapture, gatewayCaptures, gatewayEvents } from "@/server/records/payments/gateway";
import { recordPayment, recordReport, type Writer } from "./payment-recording";

/** The gateway reports by itself: nobody of the staff writes. */
type Reporter = Omit<Writer, "assignment">;

type CapturedMoney = { amountMinor: number; currency: string; testMode: boolean };

/** Records an online payment as the gateway would report it: the event and the captured money. */
export function recordCapture(writer: Reporter, money: CapturedMoney): GatewayCapture {
  const { records, now } = writer;
  const providerEventId = `evt_${providerId()}`;
  const capture = { ...money, id: crypto.randomUUID(), providerPaymentId: `pay_${providerId()}`, providerEventId, recordedAt: now, paymentId: null };
  records.put(gatewayEvents, { id: crypto.randomUUID(), providerEventId, eventType: "payment.captured", receivedAt: now, captureId: capture.id });
  return records.put(gatewayCaptures, capture);
}

const providerId = () => randomBytes(7).toString("hex");

type Allocation = {
  memberId: string;
  receivingBranchId: string;
  retainedAdvanceMinor: number;
  allocations: readonly { invoiceId: string; amountMinor: number }[];
};

/** Turns captured money into a payment of a member: the gateway's own report is all the evidence that it needs. */
export function allocateCapture(writer: Writer, capture: GatewayCapture, { memberId, receivingBranchId, ...settled }: Allocation) {
  const { amountMinor, providerPaymentId, providerEventId, recordedAt } = capture;
  const money = { memberId, receivingBranchId, amountMinor, currency: capture.currency as CurrencyCode, method: "razorpay" as const };
  const report = recordReport(writer, { ...money, reportedMoneyAt: recordedAt, reportedExternalReference: providerPaymentId });
  const evidence = { evidenceKind: null, evidenceReference: providerEventId, receivingEndpointId: null, externalReference: providerPaymentId };
  const payment = recordPayment(writer, report, { ...settled, ...evidence, reportedPortionMinor: amountMinor, amountMinor, actualMoneyAt: recordedAt });
  writer.records.put(gatewayCaptures, { ...capture, paymentId: payment.id });
  return { report, payment };
}
