import type { ApiClient } from "@/api/staff-api";
import type { AnsweredTable } from "./keep-answer";
import type { LocalTable } from "./local-rows";

/** A right that a kind of offline save needs, by what this phone's copy says of the staff member. */
type OfflineRight = {
  of: "checkIn" | "retrospective" | "checkOut" | "reportPending";
  /** Held at one branch it counts at all of them. */
  atAnyBranch?: boolean;
  denied: string;
  /** Where the right is held, but not at the save's branch. */
  deniedAtBranch?: string;
};

/** What a queued save says besides its payload. */
type QueuedFacts = {
  /** The request key. */
  id: string;
  occurredAt: string;
};

type Copy = {
  incomplete: string;
  /** Where the server gives no reason of its own. */
  refused: string;
};

/** What a save for a new member says when that member was not accepted. With this sentence the member's local id is replaced before it is sent. */
type OfMember = { memberRefused: string };

/** What a save for a queued visit says when that visit can't be sent; its local id is replaced in the same way. */
type OfVisit = { visitGone: string; visitRefused: string; visitOfAnotherDay: string };

type OfflineCopy<Payload> = Copy & ("memberId" extends keyof Payload ? OfMember : unknown) & ("visitId" extends keyof Payload ? OfVisit : unknown);

/**
 * One kind of save that may wait on the phone: everything that the outbox, its replay, the right to save offline and the
 * refused saves need to know of it. Its file also builds what is queued.
 */
export type OfflineKind<Payload extends object> = {
  /** Names the save to staff. */
  label: string;
  /** Who may queue it, as this phone's copy knows; the server decides again. */
  right: "everybody" | OfflineRight;
  /** Where its own row stands until the server has the record; null for none. */
  table: LocalTable | null;
  /** What it cannot be sent without. */
  needs: readonly (keyof Payload & string)[];
  copy: OfflineCopy<Payload>;
  /** The sentence for a save that has become too old to be accepted. */
  tooOld?: (save: QueuedFacts & { payload: Partial<Payload> }, now: { nowMs: number; timeZone: string | null }) => string | null;
  /** Where the record that is answered stands on this phone from then on; null where nobody looks for it. */
  answers: AnsweredTable | null;
  /** Sends it under its own key. Ids in the payload are the server's by then. */
  send: (api: ApiClient, payload: Payload, queued: QueuedFacts) => Promise<NamedRecord>;
};

/** By its id an answer is known for the server's; without one the save would wait for ever. */
type NamedRecord = { id: string } | { report: { id: string } };

/** One of them, whichever: its payload comes from the phone's storage and may be of any form. */
export type AnyOfflineKind = Omit<OfflineKind<Record<string, unknown>>, "copy"> & { copy: Copy & Partial<OfMember & OfVisit> };
