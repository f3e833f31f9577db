import { PATIENCE_MS, SHORT_PATIENCE_MS } from "@/platform/network/silent-connection";
import { getStaffSessionEpoch } from "./session-epoch";

const LATE_ANSWER_HOLDS_MS = 1_000;

type Asked<Answer> = { epoch: number; answer: Promise<Answer>; firstSentAt: number; sentAt: number; state: "open" | "over"; holdsUntil: number };

/**
 * Whoever asks while an answer is on its way gets that one, within the same session. After a while the request may have died
 * with its connection: then another one goes out, and the first answer counts.
 *
 * A late answer also holds for a moment after it came: a screen that went on with the phone's copy hears that the server has
 * answered and asks again, and where every answer is late it would never get one.
 */
export function askOnce<Answer>(ask: () => Promise<Answer>): () => Promise<Answer> {
  let last: Asked<Answer> | null = null;
  return () => {
    const epoch = getStaffSessionEpoch();
    const now = performance.now();
    const earlier = last?.epoch === epoch ? last : null;
    if (earlier && (earlier.state === "open" ? now - earlier.sentAt < PATIENCE_MS : now <= earlier.holdsUntil)) return earlier.answer;

    const open = earlier?.state === "open" ? earlier : null;
    const answer = open ? firstAnswer(ask(), open.answer) : ask();
    const asked: Asked<Answer> = { epoch, answer, firstSentAt: open?.firstSentAt ?? now, sentAt: now, state: "open", holdsUntil: -1 };
    last = asked;
    answer.then(
      () => {
        const answeredAt = performance.now();
        asked.state = "over";
        if (answeredAt - asked.firstSentAt > SHORT_PATIENCE_MS) asked.holdsUntil = answeredAt + LATE_ANSWER_HOLDS_MS;
      },
      () => {
        asked.state = "over";
      },
    );
    return answer;
  };
}

/** What becomes of the new request, unless the old one is answered before. */
function firstAnswer<Answer>(newer: Promise<Answer>, older: Promise<Answer>): Promise<Answer> {
  return new Promise((resolve, reject) => {
    newer.then(resolve, reject);
    older.then(resolve, () => undefined);
  });
}
