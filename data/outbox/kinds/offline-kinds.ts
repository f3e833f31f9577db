import type { OfflineKind } from "@/data/outbox/offline-kind";
import { addMember } from "./add-member";
import { cashReport } from "./cash-report";
import { checkIn } from "./check-in";
import { checkOut } from "./check-out";
import { missedVisit } from "./missed-visit";

/** Every save that may wait on the phone, under the name that the outbox stores. */
const offlineKinds = { checkIn, checkOut, missedVisit, addMember, cashReport };

export type OutboxKind = keyof typeof offlineKinds;

export const OUTBOX_KINDS = Object.keys(offlineKinds) as OutboxKind[];

/** A stored payload may be of any form: whoever sends it checks what its kind needs. */
export function offlineKindOf(kind: OutboxKind): OfflineKind<Record<string, unknown>> {
  return offlineKinds[kind] as unknown as OfflineKind<Record<string, unknown>>;
}

export function isOutboxKind(text: unknown): text is OutboxKind {
  return typeof text === "string" && Object.hasOwn(offlineKinds, text);
}

export function outboxKindLabel(kind: OutboxKind): string {
  return offlineKinds[kind].label;
}
