import { createHmac, randomBytes, randomUUID, timingSafeEqual } from "node:crypto";
import type { Service } from "@/server/calls/service";
import { type Account, accounts, type Session, sessions } from "@/server/records/accounts";
import { Refusal } from "@/server/store/refusal";
import { secretFor } from "@/server/store/secrets";
import type { Store } from "@/server/store/store";

export const COOKIE_PREFIX = "tovrek_session";
export const SESSION_DAYS = 30;

const COOKIE_NAME = `${COOKIE_PREFIX}.session_token`;

/** Whoever holds the request's session; without a valid one the call is refused with 401, and nothing else ever is. */
export function accountOfSession({ store }: Pick<Service, "store">, headers: Headers): Account {
  const token = signedToken(store, headers.get("cookie"));
  const [session] = token ? store.collection(sessions, "").where({ token }) : [];
  // Sessions live by the real time, so that a clock set by a trial does not sign anybody out.
  const account = session && Date.parse(session.expiresAt) > Date.now() ? store.collection(accounts, "").get(session.userId) : undefined;
  if (!account) throw new Refusal(401, "sign in first");
  return account;
}

/** Opens a session without the sign-in service and gives the text for the "cookie" header. */
export function openSession(store: Store, accountId: string): string {
  const now = new Date();
  const session: Session = {
    id: randomUUID(),
    token: randomBytes(24).toString("base64url"),
    userId: accountId,
    expiresAt: new Date(now.getTime() + SESSION_DAYS * 86_400_000).toISOString(),
    createdAt: now.toISOString(),
    updatedAt: now.toISOString(),
    ipAddress: null,
    userAgent: null,
  };
  store.write(() => store.put(sessions, "", session));
  return `${COOKIE_NAME}=${encodeURIComponent(`${session.token}.${signatureOf(store, session.token)}`)}`;
}

function signedToken(store: Store, cookies: string | null): string | null {
  const cookie = cookies?.split(/;\s*/).find((part) => part.startsWith(`${COOKIE_NAME}=`));
  if (!cookie) return null;
  const value = decoded(cookie.slice(COOKIE_NAME.length + 1));
  const dot = value.lastIndexOf(".");
  const token = value.slice(0, dot);
  const [given, expected] = [value.slice(dot + 1), signatureOf(store, token)].map((signature) => Buffer.from(signature)) as [Buffer, Buffer];
  return dot > 0 && given.length === expected.length && timingSafeEqual(given, expected) ? token : null;
}

function signatureOf(store: Store, token: string): string {
  return createHmac("sha256", secretFor(store, "sessions")).update(token).digest("base64");
}

function decoded(value: string): string {
  try {
    return decodeURIComponent(value);
  } catch {
    return "";
  }
}
