import { randomUUID } from "node:crypto";
import { type FeedEntity, recordKind } from "./record-kind";
import type { Records } from "./records";

export type FeedRow = { id: string; entity: FeedEntity; entityId: string; sequence: number };
type FeedState = { id: "state"; era: string; last: number };

const feedRows = recordKind<FeedRow>("feedRows");
const feedStates = recordKind<FeedState>("feedStates");

/**
 * What changed in a gym, in order, each entity once with its latest change. Records that declare `feeds` add to it by
 * themselves; whether an entity is sent or reported as removed is decided by what is stored when the phone pulls.
 */
export function changeFeed(records: Records) {
  const state = () => records.get(feedStates, "state") ?? records.put(feedStates, { id: "state", era: randomUUID(), last: 0 });
  return {
    changed(entity: FeedEntity, entityId: string): void {
      const sequence = state().last + 1;
      records.put(feedStates, { ...state(), last: sequence });
      records.put(feedRows, { id: `${entity}/${entityId}`, entity, entityId, sequence });
    },

    /** For an entity that no phone holds any more. */
    forget(entity: FeedEntity, entityId: string): void {
      records.remove(feedRows, `${entity}/${entityId}`);
    },

    /** The place of an entity's latest change; 0 when it never changed since the gym was made. */
    sequenceOf(entity: FeedEntity, entityId: string): number {
      return records.get(feedRows, `${entity}/${entityId}`)?.sequence ?? 0;
    },

    /** The changes after a sequence number, the oldest first. */
    since(sequence: number): FeedRow[] {
      return records
        .all(feedRows)
        .filter((row) => row.sequence > sequence)
        .sort((a, b) => a.sequence - b.sequence);
    },

    /** The present end of the feed. A position of another era says nothing: the gym was made anew since. */
    get position(): { era: string; sequence: number } {
      return { era: state().era, sequence: state().last };
    },
  };
}

export type ChangeFeed = ReturnType<typeof changeFeed>;
