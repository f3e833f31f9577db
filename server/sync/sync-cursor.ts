import { createHash } from "node:crypto";
import type { GymCall } from "@/server/calls/call";
import { ownFinanceCapabilities } from "@/server/team/finance-capabilities";
import type { SyncRow } from "./sync-rows";

/** How far a phone's copy of the gym has come. */
export type SyncPosition = {
  /** The copy holds every change of the feed up to here. */
  sequence: number;
  /** The last row sent of a snapshot; null once it is complete. */
  snapshot: SyncRow | "start" | null;
  /** Marks the assignment and the finance rights for which the rows were made. */
  caller: string;
};

const CURSOR = /^([\w-]+)\.(\d+)\.([\w-]+)(?:\.(\w+)\.([\w-]+))?$/;

export function cursorOf(call: GymCall, { sequence, snapshot, caller }: SyncPosition): string {
  const place = [call.feed.position.era, sequence, caller];
  return [...place, ...(snapshot && snapshot !== "start" ? [snapshot.entity, snapshot.id] : [])].join(".");
}

/** Null for a cursor that says nothing here: it is of an earlier gym or of no gym at all. */
export function positionOf(call: GymCall, cursor: string | undefined): SyncPosition | null {
  const [, era, sequence, caller, entity, id] = CURSOR.exec(cursor ?? "") ?? [];
  const known = call.feed.position;
  if (era !== known.era || caller === undefined || Number(sequence) > known.sequence) return null;
  return { sequence: Number(sequence), caller, snapshot: entity && id ? ({ entity, id } as SyncRow) : null };
}

export function callerMark({ records, assignment }: GymCall): string {
  const rights = JSON.stringify([assignment.id, ownFinanceCapabilities(records, assignment)]);
  return createHash("sha256").update(rights).digest("base64url").slice(0, 12);
}
