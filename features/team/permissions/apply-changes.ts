/*
 * Carries out a list of planned permission changes against the API, strictly one after the other,
 * and reports how each went. applyChanges runs the steps through a send function from its caller;
 * sendApplyItem does the sending of a single step for one person. A failed step is not thrown on
 * but sorted into an outcome, and a refused or unconfirmed one ends the run. The results keep what
 * was sent apart from what was not, for the panel or for stoppedCopy.
 */
import { gymApi } from "@/api/gym-api";
import type { SaveBatch } from "@/api/saves";
import { classifyWriteFailure, withTimeout } from "@/data/saves/write-attempts";
import type { BranchRef } from "@/features/team/model/permission-model";
import { notSentCopy } from "@/features/team/model/team-write-failure";
import type { ApplyItem, PlannedCall } from "./permission-plan";
import {
  type ApplyOutcome,
  applyItemDescription,
  applyItemKey,
  applyRefusalCopy,
  applyUnconfirmedCopy,
  grantFailureOutcome,
  permissionResultsSummary,
  revokeFailureOutcome,
} from "./permission-texts";

type ApplyLine = { key: string; text: string; outcome: ApplyOutcome; detail: string | null };

export type ApplyResults = {
  /** One for each step that was sent. */
  lines: ApplyLine[];
  summary: string;
  /** A step was refused or not confirmed, be it the last one. */
  stopped: boolean;
  /** The steps that were not sent. */
  remaining: string[];
};

/** Sends one step after the other and ends with the first that is refused or not confirmed. Never fails. */
export async function applyChanges(
  items: readonly ApplyItem[],
  branches: readonly BranchRef[],
  send: (item: ApplyItem) => Promise<unknown>,
): Promise<ApplyResults> {
  const lines: ApplyLine[] = [];
  let stopped = false;
  for (const item of items) {
    const outcome = await outcomeOf(item, send);
    // "already" does not stop the run, because only a refusal or an open outcome makes the later
    // steps doubtful.
    stopped = outcome === "refused" || outcome === "unknown";
    const detail = outcome === "refused" ? applyRefusalCopy(item) : outcome === "unknown" ? applyUnconfirmedCopy(item) : null;
    // Pushed before the break, so the step that ended the run has its line too.
    lines.push({ key: applyItemKey(item), text: applyItemDescription(item, branches), outcome, detail });
    if (stopped) break;
  }
  const count = (outcome: ApplyOutcome) => lines.filter((line) => line.outcome === outcome).length;
  const summary = permissionResultsSummary({ applied: count("applied"), already: count("already"), unknown: count("unknown"), refused: count("refused") });
  // Each sent step has one line, so the number of lines is where the unsent steps begin. With four
  // steps and the second refused there are two lines, and the third and fourth remain.
  return { lines, summary, stopped, remaining: items.slice(lines.length).map((item) => applyItemDescription(item, branches)) };
}

/** For whoever has left the page: the summary, the step that ended the run, and those after it. */
export function stoppedCopy({ summary, lines, remaining }: ApplyResults): string {
  // A detail is set only for a refused or unknown outcome, so this picks out the step that ended
  // the run and drops the applied ones.
  const ended = lines.flatMap(({ text, detail }) => (detail ? `${text} — ${detail}` : []));
  return [summary, ...ended, ...remaining.map(notSentCopy)].join("\n\n");
}

/**
 * Turns every failure of the send into an outcome, which is what keeps the run from throwing.
 */
async function outcomeOf(item: ApplyItem, send: (item: ApplyItem) => Promise<unknown>): Promise<ApplyOutcome> {
  try {
    await send(item);
    return "applied";
  } catch (error) {
    // A switch has no grant to be read from the failure. Only a definite failure counts as
    // refused; otherwise the change may have gone through, and it stays unknown.
    if (item.kind !== "call") return classifyWriteFailure(error) === "definite" ? "refused" : "unknown";
    // A call with a grantId is a revoke, any other a grant. Their failures are read differently,
    // and "already" can come only from these two readings.
    return "grantId" in item.call ? revokeFailureOutcome(error) : grantFailureOutcome(error);
  }
}

type ApplyTarget = { businessId: string; assignmentId: string; batch: SaveBatch };

/** Sends one step for that person, within 30 s. */
export function sendApplyItem({ businessId, assignmentId, batch }: ApplyTarget, item: ApplyItem): Promise<unknown> {
  return withTimeout(sendNow());

  // Being async, it turns an error thrown while the call is prepared into a rejected promise, so
  // the caller meets failures in one form.
  async function sendNow(): Promise<unknown> {
    const api = gymApi(businessId, batch);
    if (item.kind === "call") return sendCall(api, assignmentId, item.call);
    const { kind, value } = item;
    return kind === "measurement"
      ? api.measurementPermissions.set({ assignmentId, canRecord: value })
      : api.announcements.setPermission({ assignmentId, canSend: value });
  }
}

function sendCall(api: ReturnType<typeof gymApi>, assignmentId: string, call: PlannedCall): Promise<unknown> {
  // Has no default: under strict null checks a new action does not compile until it has its case.
  // A revoke needs just the grant's id, while a grant names person, power and scope.
  switch (call.action) {
    case "revoke-staff":
      return api.staffCapabilities.revoke({ grantId: call.grantId });
    case "revoke-finance":
      return api.financeCapabilities.revoke({ grantId: call.grantId });
    case "grant-staff":
      return api.staffCapabilities.grant({ assignmentId, capability: call.capability, branchId: call.branchId });
    case "grant-finance":
      return api.financeCapabilities.grant({ assignmentId, capability: call.capability, branchId: call.branchId });
  }
}
