import type { AuthClient, AuthSession } from "@/platform/network/auth-client-types";
import type { KeyValueBackend } from "@/platform/storage/key-value-backend";
import { secureStorage } from "@/platform/storage/secure-storage";
import { fieldsOf, parseJson } from "./fields-of";

/** Whoever was signed in at the last session read: `{ user: { id, email, name }, session: { id, expiresAt } }` as JSON. */
export const SESSION_CACHE_KEY = "tovrek_session_data";

export type CachedOfflineSession = { accountId: string; email: string | null; name: string | null; expiresAtMs: number };

/**
 * Keeps the copy of the session by which staff may go on working offline. It holds no token and is gone before the
 * server is asked to end the session.
 */
export function cacheSession(client: AuthClient, storage: KeyValueBackend = secureStorage): AuthClient {
  let changes = 0;

  async function keep(session: AuthSession | null): Promise<void> {
    if (!session) return storage.deleteItem(SESSION_CACHE_KEY);
    const { id, email, name } = session.user;
    const { id: sessionId, expiresAt } = session.session;
    await storage.setItem(SESSION_CACHE_KEY, JSON.stringify({ user: { id, email, name }, session: { id: sessionId, expiresAt } }));
  }

  /** The copy is about whoever was signed in before. Until the new session is read, nobody may go on offline. */
  async function signIn<Answer extends { error: unknown }>(answering: Promise<Answer>): Promise<Answer> {
    const answer = await answering.finally(() => {
      changes += 1;
    });
    if (!answer.error) await storage.deleteItem(SESSION_CACHE_KEY).catch(() => undefined);
    return answer;
  }

  return {
    ...client,
    async getSession() {
      const changesBefore = changes;
      const answer = await client.getSession();
      if (answer.error) return answer;
      // An answer that a sign-out or a sign-in has overtaken is about an earlier session.
      if (changesBefore !== changes) return answer;
      await keep(answer.data).catch(() => undefined);
      // Overtaken while it was written: the copy may have landed after the sign-out removed it.
      if (changesBefore !== changes) await storage.deleteItem(SESSION_CACHE_KEY).catch(() => undefined);
      return answer;
    },
    signIn: {
      emailOtp: (input) => signIn(client.signIn.emailOtp(input)),
      social: (input) => signIn(client.signIn.social(input)),
    },
    async signOut() {
      changes += 1;
      await storage.deleteItem(SESSION_CACHE_KEY).catch(() => undefined);
      return client.signOut();
    },
  };
}

export async function readCachedOfflineSession(backend: Pick<KeyValueBackend, "getItem"> = secureStorage): Promise<CachedOfflineSession | null> {
  return parseCachedOfflineSession(await backend.getItem(SESSION_CACHE_KEY).catch(() => null));
}

export function parseCachedOfflineSession(text: string | null | undefined): CachedOfflineSession | null {
  const { user, session } = fieldsOf(parseJson(text ?? ""));
  const { id, email, name } = fieldsOf(user);
  const { id: sessionId, expiresAt } = fieldsOf(session);
  const accountId = nonEmpty(id);
  if (!accountId || !nonEmpty(sessionId)) return null;
  const expiresAtMs = typeof expiresAt === "string" || typeof expiresAt === "number" ? new Date(expiresAt).getTime() : Number.NaN;
  return Number.isFinite(expiresAtMs) ? { accountId, email: nonEmpty(email), name: nonEmpty(name), expiresAtMs } : null;
}

function nonEmpty(value: unknown): string | null {
  return typeof value === "string" && value ? value : null;
}
