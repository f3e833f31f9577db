/**
 * A request that got no answer. Callers tell it from a refusal by its having neither `code` nor `status`; the runtime's
 * own failure may carry either, so it only travels along as the cause.
 */
export class NoAnswerError extends Error {
  constructor(cause: unknown) {
    super("The server did not answer", { cause });
    this.name = "NoAnswerError";
  }
}

/** For the `catch` of a request. */
export function throwNoAnswer(failure: unknown): never {
  throw failure instanceof NoAnswerError ? failure : new NoAnswerError(failure);
}
