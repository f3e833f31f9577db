/*
 * Stores a captured online payment as two linked rows, an event and a capture. The capture is
 * built first because the event carries its id, and both share one provider event id. It starts
 * with a null `paymentId`.
 */
import { randomBytes } from "node:crypto";
import { type GatewayCapture, gatewayCaptures, gatewayEvents } from "../records/gateway";
import { idFrom, type Writer } from "./payment-recording";

type CapturedMoney = { amountMinor: number; currency: string; testMode: boolean };

/** Records an online payment as the gateway would report it: the event and the captured money. */
export function recordCapture(writer: Writer, money: CapturedMoney): GatewayCapture {
  const { records, now } = writer;
  const providerEventId = `evt_${providerId(writer)}`;
  const capture = { ...money, id: idFrom(writer), providerPaymentId: `pay_${providerId(writer)}`, providerEventId, recordedAt: now, paymentId: null };
  records.put(gatewayEvents, { id: idFrom(writer), providerEventId, eventType: "payment.captured", receivedAt: now, captureId: capture.id });
  return records.put(gatewayCaptures, capture);
}

/**
 * Both ways end in 14 characters: a supplied id loses its hyphens and is cut, while seven random
 * bytes give 14 hex digits.
 */
function providerId(writer: Writer): string {
  return writer.newId ? writer.newId().replaceAll("-", "").slice(0, 14) : randomBytes(7).toString("hex");
}
