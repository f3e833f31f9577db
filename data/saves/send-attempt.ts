import { whenRead } from "@/api/saves";
import { armAttempt, classifyWriteFailure, clearAttempt, withTimeout } from "./write-attempts";

export type AttemptOutcome<Answer> =
  | { kind: "saved"; answer: Answer }
  /** The server refused it, so that nothing was applied. */
  | { kind: "refused"; error: unknown }
  /** It may have been applied: the attempt is held, and sending again repeats exactly the same request. */
  | { kind: "unclear"; error: unknown };

type Sending<Payload, Answer> = {
  /** Of `attemptScope`. */
  scope: string;
  mint: () => string;
  /** Not called while an earlier attempt is held. */
  build: (requestKey: string) => Payload;
  send: (payload: Payload) => Promise<Answer>;
};

/** One save of the administration: armed, sent within 30 s, and held while its outcome is unclear. Never fails. */
export async function sendAttempt<Payload, Answer>({ scope, mint, build, send }: Sending<Payload, Answer>): Promise<AttemptOutcome<Answer>> {
  try {
    const { payload } = armAttempt({ scope, mint, build });
    const answer = await withTimeout(send(payload));
    clearAttempt(scope);
    await whenRead();
    return { kind: "saved", answer };
  } catch (error) {
    if (classifyWriteFailure(error) === "ambiguous") return { kind: "unclear", error };
    clearAttempt(scope);
    return { kind: "refused", error };
  }
}
