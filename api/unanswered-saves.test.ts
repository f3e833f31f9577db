/*
 * Checks how sendUnderKey reports a missing session, depending on how earlier tries under the same
 * key ended. Each case plays its failures in order, then a 401, and compares only the kind that
 * readFailure gives the last one.
 */
import { readFailure } from "./read-failure";
import { sendUnderKey } from "./unanswered-saves";

const LOST = new TypeError("Network request failed");
const SIGNED_OUT = { status: 401, code: "UNAUTHORIZED" };

test.each([
  { earlier: "none", answers: [], kind: "unauthorized" },
  { earlier: "one without an answer", answers: [LOST], kind: "no-answer" },
  { earlier: "one at which the server failed", answers: [{ status: 503 }], kind: "no-answer" },
  { earlier: "one without an answer, repeated too soon", answers: [LOST, { status: 429 }], kind: "no-answer" },
  { earlier: "one request too many", answers: [{ status: 429 }], kind: "unauthorized" },
  { earlier: "one that was refused", answers: [LOST, { status: 409 }], kind: "unauthorized" },
  { earlier: "another one without a session", answers: [SIGNED_OUT], kind: "unauthorized" },
])("without a session a save is refused for certain, unless an earlier try may have landed: $earlier", async ({ earlier, answers, kind }) => {
  const kinds: string[] = [];
  for (const answer of [...answers, SIGNED_OUT]) {
    // The open keys are kept in the module and outlive a case, so each case uses its own name as
    // the key.
    await sendUnderKey(earlier, () => Promise.reject(answer)).catch((failure) => kinds.push(readFailure(failure).kind));
  }
  expect(kinds.at(-1)).toBe(kind);
});
