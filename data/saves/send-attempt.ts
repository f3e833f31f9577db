import { gymApi } from "@/api/gym-api";
import { type FailureKind, readFailure } from "@/api/read-failure";
import { newRequestKey } from "@/api/request-key";
import { whenRead } from "@/api/saves";
import type { ApiClient } from "@/api/staff-api";
import type { IsThere } from "./has-come";
import { ambiguousSaveCopy, armAttempt, attemptScope, attemptTtlMs, classifyWriteFailure, clearAttempt, withTimeout } from "./write-attempts";

/** What is said of a save; spread on a `StatusLine`. */
export type SaveStatus = {
  message: string;
  tone: "muted" | "danger";
  /** Why the server refused it. */
  kind?: FailureKind;
};

/** `isThere`: by which facts it is true, so that it is not said any longer than they show it. */
export const succeeded = <Facts>(message: string, isThere?: IsThere<Facts>): SavedStatus<Facts> => ({ message, tone: "muted", isThere });
export const failed = (message: string): SaveStatus => ({ message, tone: "danger" });

type SavedStatus<Facts> = SaveStatus & { isThere?: IsThere<Facts> | undefined };

/** Nobody knows whether it was applied, until the newest facts tell it. */
export type UnclearSave<Facts> = SaveStatus & {
  isThere: IsThere<Facts>;
  /** Ends the attempt and gives the sentence of the success. */
  settle: () => string;
  /** Until then sending it again repeats exactly the same request. Null for a save without a request key. */
  heldUntil: number | null;
};

export type SaveOutcome<Facts> = SavedStatus<Facts> | UnclearSave<Facts>;

export function isUnclear<Facts>(outcome: SaveOutcome<Facts>): outcome is UnclearSave<Facts> {
  return "settle" in outcome;
}

/** What is said at its end, and how the facts tell an end that nobody has heard of. */
export type SaveEnding<Answer, Facts> = {
  /** The sentence of a success. There is no answer where only the facts have told it. */
  saved: (answer: Answer | null) => string;
  refused: (error: unknown) => string;
  /** Of a save whose outcome nobody knows. */
  unclear?: (error: unknown) => string;
  /** It counts as saved, though its answer got lost, once the facts show it and did not when it was sent (see `hasCome`). */
  isThere: IsThere<Facts>;
  /**
   * Takes over at once what the answer says of the facts, above all their new version: over a slow network they are read again much
   * later. Nothing old stands there then, so that staff need not wait for that. `noteShown` where the sentence of the success tells
   * of something new.
   */
  amend?: (answer: Answer) => void;
  /** How long the answer is waited for. */
  limitMs?: number;
};

/** In which gym something is saved, and by whom. */
export type SaveOwner = { accountId: string; businessId: string };

type Attempt<Payload, Answer, Facts> = SaveOwner &
  SaveEnding<Answer, Facts> & {
    /** Names the write, with what it is about and the values that it carries. */
    command: string;
    entity: string;
    /** What the entities of a setting begin with, if anything, where an old value may come back without a new version. */
    setting?: string;
    /** Begins the request key in place of the command. */
    prefix?: string;
    /** Not called while an earlier attempt is held. */
    build: (requestKey: string) => Payload;
    send: (api: ApiClient, payload: Payload) => Promise<Answer>;
  };

/** One save of the administration: armed, sent within 30 s, and held while its outcome is unclear. Never fails. */
export async function sendAttempt<Payload, Answer, Facts>({
  accountId,
  businessId,
  command,
  entity,
  setting,
  prefix = command,
  build,
  send,
  ...ending
}: Attempt<Payload, Answer, Facts>): Promise<SaveOutcome<Facts>> {
  const scopeOf = (entity: string) => attemptScope({ accountId, businessId, command, entity });
  const scope = scopeOf(entity);
  const { payload, armedAt } = armAttempt({ scope, setting: setting === undefined ? setting : scopeOf(setting), mint: () => newRequestKey(prefix), build });
  const outcome = await sendUnkeyed(async () => send(gymApi(businessId), payload), ending);
  if (!isUnclear(outcome)) {
    clearAttempt(scope);
    return outcome;
  }
  const settle = () => {
    clearAttempt(scope);
    return outcome.settle();
  };
  return { ...outcome, settle, heldUntil: armedAt + attemptTtlMs };
}

/** A save without a request key, which does no harm when it is applied again. Never fails. */
export async function sendUnkeyed<Answer, Facts>(
  send: () => Promise<Answer>,
  { saved, refused, unclear = () => ambiguousSaveCopy, isThere, amend, limitMs }: SaveEnding<Answer, Facts>,
): Promise<SaveOutcome<Facts>> {
  try {
    const answer = await withTimeout(send(), limitMs);
    if (amend) amend(answer);
    else await whenRead();
    return succeeded(saved(answer), isThere);
  } catch (error) {
    await whenRead();
    if (classifyWriteFailure(error) === "definite") return { ...failed(refused(error)), kind: readFailure(error).kind };
    return { ...failed(unclear(error)), isThere, settle: () => saved(null), heldUntil: null };
  }
}
