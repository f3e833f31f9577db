import { NoAnswerError } from "@/platform/network/no-answer";
import { readFailure } from "./read-failure";

/** The request keys of saves that the server has not clearly answered: each may have landed. They count when the session has ended. */
const unanswered = new Set<string>();

/**
 * The server answers a repeated key with its first outcome, but looks for a session before. So a refusal for want of one says nothing of
 * a save whose first answer got lost: that one stays without an answer, and whoever sent it keeps its key.
 */
export async function sendUnderKey<Answer>(requestKey: string, send: () => Promise<Answer>): Promise<Answer> {
  const isRepeated = unanswered.has(requestKey);
  unanswered.add(requestKey);
  try {
    const answer = await send();
    unanswered.delete(requestKey);
    return answer;
  } catch (failure) {
    const { kind } = readFailure(failure);
    if (kind === "unauthorized" && isRepeated) throw new NoAnswerError(failure);
    // A limit on requests comes before the key too.
    const isOpen = kind === "no-answer" || kind === "server" || (kind === "too-many" && isRepeated);
    if (!isOpen) unanswered.delete(requestKey);
    throw failure;
  }
}
