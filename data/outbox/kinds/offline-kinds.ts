import type { AnyOfflineKind } from "@/data/outbox/offline-kind";
import { addMember } from "./add-member";
import { cashReport } from "./cash-report";
import { checkIn } from "./check-in";
import { checkOut } from "./check-out";
import { missedVisit } from "./missed-visit";

/** Every save that may wait on the phone, under the name that the outbox stores. */
const offlineKinds = { checkIn, checkOut, missedVisit, addMember, cashReport };

export type OutboxKind = keyof typeof offlineKinds;

export const OUTBOX_KINDS = Object.keys(offlineKinds) as OutboxKind[];

/** Whoever sends a stored payload checks what its kind needs. */
export function offlineKindOf(kind: OutboxKind): AnyOfflineKind {
  return offlineKinds[kind] as unknown as AnyOfflineKind;
}

export function isOutboxKind(text: unknown): text is OutboxKind {
  return typeof text === "string" && Object.hasOwn(offlineKinds, text);
}

export function outboxKindLabel(kind: OutboxKind): string {
  return offlineKinds[kind].label;
}
