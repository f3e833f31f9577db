/*
 * Runs a set of permission grants or revocations as a single save and keeps the result of each
 * item for the screen. The two exported hooks supply only what differs, namely the request, the
 * wording of a line and the counts, and pass it to a shared runner. That runner marks the host
 * busy, awaits the work, stores the result, releases the host and then returns a failure text if
 * an item was refused or left unsent.
 */
import { useState } from "react";
import { gymApi } from "@/api/gym-api";
import { asOneSave, type SaveBatch, whenRead } from "@/api/saves";
import { type SaveSubject, useSave } from "@/data/saves/use-save";
import type { BranchRef, TeamAssignment } from "@/features/team/model/permission-model";
import { notSentCopy } from "@/features/team/model/team-write-failure";
import {
  type BatchGrantItem,
  batchGrantFailure,
  batchGrantKey,
  batchRevokeFailure,
  batchSummaryCopy,
  describeBatchGrantItem,
  describeRosterGrant,
  type RosterGrant,
} from "./batch-rules";
import { type BatchResultLine, countOutcomes, runBatch } from "./run-batch";

/**
 * An item that was not sent has no entry in `lines`; its text is in `unsent` instead.
 */
export type BatchResult = { lines: BatchResultLine[]; summary: string; unsent: string[] };

export type BatchHost = {
  businessId: string;
  branches: readonly BranchRef[];
  /** The host keeps its sheet open meanwhile. */
  busy: boolean;
  /**
   * Called with true before the work starts and with false once the result has been stored.
   */
  onBusyChange: (busy: boolean) => void;
};

export function useBatchRevoke({ businessId, branches, ...host }: BatchHost) {
  const { result, run } = useBatchRun(host, { title: "Revoke permissions" });
  const revoke = (grants: readonly RosterGrant[]) =>
    run(async (batch) => {
      const { lines, unsent } = await runBatch({
        items: grants,
        lineOf: (grant) => ({ key: grant.grantId, text: describeRosterGrant(grant, branches) }),
        send: async ({ grantId }) => gymApi(businessId, batch).staffCapabilities.revoke({ grantId }),
        failureOf: batchRevokeFailure,
      });
      // The total is the whole selection, so grants left unsent are part of it here, unlike in a
      // grant batch.
      const summary = batchSummaryCopy({ ...countOutcomes(lines), total: grants.length }, "revoked");
      return { lines, summary, unsent };
    });
  return { result, revoke };
}

type Grants = { items: readonly BatchGrantItem[]; alreadyHeld: readonly BatchGrantItem[] };

export function useBatchGrant({ businessId, branches, assignment, ...host }: BatchHost & { assignment: TeamAssignment }) {
  const { result, run } = useBatchRun(host, { title: "Grant several permissions", about: assignment.displayName });
  const { assignmentId } = assignment;
  const grant = ({ items, alreadyHeld }: Grants) =>
    run(async (batch) => {
      const { lines, unsent } = await runBatch({
        items,
        lineOf: (item) => ({ key: batchGrantKey(item), text: describeBatchGrantItem(item, branches) }),
        send: async (item) => gymApi(businessId, batch).staffCapabilities.grant({ assignmentId, ...item }),
        failureOf: batchGrantFailure,
      });
      const counts = countOutcomes(lines);
      // Permissions already held are not sent but still count: two result lines and one held
      // permission make a total of 3. Items left unsent are not in it.
      const total = lines.length + alreadyHeld.length;
      // Held permissions join those that the requests found to be granted already, so one of each
      // gives 2.
      const summary = batchSummaryCopy({ ...counts, already: counts.already + alreadyHeld.length, total }, "granted");
      return { lines, summary, unsent };
    });
  return { result, grant };
}

/** A batch is one save to whoever shows what it changes. */
function useBatchRun({ onBusyChange }: Pick<BatchHost, "onBusyChange">, subject: SaveSubject) {
  const { save } = useSave(subject);
  const [result, setResult] = useState<BatchResult | null>(null);
  const run = (work: (batch: SaveBatch) => Promise<BatchResult>) =>
    save(async () => {
      onBusyChange(true);
      const ended = await asOneSave(work);
      // A page that can't be read any more takes the results with it: it is drawn by then, and a dialog tells what was refused.
      await whenRead();
      await new Promise((resolve) => setTimeout(resolve, 0));
      setResult(ended);
      onBusyChange(false);
      const refused = ended.lines.filter(({ outcome }) => outcome === "refused").map(({ text }) => text);
      const undone = [...refused, ...ended.unsent.map(notSentCopy)];
      // Null ends the save without a failure. One refused or unsent item is enough to report the
      // batch, with the summary first and then a line for each such item, refused ones before
      // unsent ones.
      return undone.length > 0 ? { message: ended.summary, typed: undone.join("\n") } : null;
    });
  return { result, run };
}
