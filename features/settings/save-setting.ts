import { gymApi } from "@/api/gym-api";
import { readFailure } from "@/api/read-failure";
import { newRequestKey } from "@/api/request-key";
import type { ApiClient } from "@/api/staff-api";
import { sendAttempt } from "@/data/saves/send-attempt";
import { ambiguousSaveCopy, attemptScope } from "@/data/saves/write-attempts";

/** Whose settings, and by whom they are changed. */
export type SettingsOwner = { accountId: string; businessId: string };

type SettingSave<Payload, Answer> = {
  /** Names the write, with what it is about and the values that it carries. */
  command: string;
  entity: string;
  /** Begins the request key. */
  prefix: string;
  build: (requestKey: string) => Payload;
  send: (api: ApiClient, payload: Payload) => Promise<Answer>;
  /** The sentence of a refusal. */
  refused: (error: unknown) => string;
};

type SettingOutcome<Answer> =
  | { kind: "saved"; answer: Answer }
  /** `conflict`: somebody else changed it meanwhile. */
  | { kind: "failed"; message: string; conflict: boolean };

/** Changes one setting; while the outcome is unclear, the same change is sent again under the same request key. Never fails. */
export async function saveSetting<Payload, Answer>(
  { accountId, businessId }: SettingsOwner,
  { command, entity, prefix, build, send, refused }: SettingSave<Payload, Answer>,
): Promise<SettingOutcome<Answer>> {
  const outcome = await sendAttempt({
    scope: attemptScope({ accountId, businessId, command, entity }),
    mint: () => newRequestKey(prefix),
    build,
    send: async (payload) => send(gymApi(businessId), payload),
  });
  if (outcome.kind === "saved") return outcome;
  if (outcome.kind === "unclear") return { kind: "failed", message: ambiguousSaveCopy, conflict: false };
  return { kind: "failed", message: refused(outcome.error), conflict: readStatus(outcome.error) === 409 };
}

/** The status as the answer carried it: a failure that has only a code gets the general sentence. */
export function readStatus(error: unknown): number | null {
  return readFailure(error).status;
}
