import { SHORT_PATIENCE_MS } from "@/platform/network/silent-connection";
import { getStaffSessionEpoch } from "./session-epoch";

const LATE_ANSWER_HOLDS_MS = 1_000;

/**
 * Whoever asks while an answer is on its way gets that one, within the same session. A late answer also holds for a moment
 * after it came: a screen that went on with the phone's copy hears that the server has answered and asks again, and where
 * every answer is late it would never get one.
 */
export function askOnce<Answer>(ask: () => Promise<Answer>): () => Promise<Answer> {
  let asked: { epoch: number; answer: Promise<Answer>; holdsUntil: number } | null = null;
  return () => {
    const epoch = getStaffSessionEpoch();
    const startedAt = performance.now();
    if (asked?.epoch === epoch && startedAt <= asked.holdsUntil) return asked.answer;
    const current = { epoch, answer: ask(), holdsUntil: Number.POSITIVE_INFINITY };
    asked = current;
    const end = (isAnswer: boolean) => {
      const now = performance.now();
      current.holdsUntil = isAnswer && now - startedAt > SHORT_PATIENCE_MS ? now + LATE_ANSWER_HOLDS_MS : -1;
    };
    current.answer.then(
      () => end(true),
      () => end(false),
    );
    return current.answer;
  };
}
