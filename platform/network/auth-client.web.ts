import { takeLockSoon } from "@/platform/storage/browser-lock";
import { secureStorage } from "@/platform/storage/secure-storage";
import { answerLimit, SESSION_LIMIT_MS, SIGN_OUT_LIMIT_MS } from "./answer-limit";
import type { AuthAnswer, AuthClient, AuthClientOptions, AuthFailure, AuthUser } from "./auth-client-types";
import { throwNoAnswer } from "./no-answer";

/** Stands while the server may not have ended the session of whoever signed out. */
const UNCONFIRMED_SIGN_OUT = "tovrek_sign_out_unconfirmed";

/** Held by the tab that signs somebody in or out: all of them share the cookie that this changes. */
const CHANGE = "tovrek-gym signs in or out";
/** No sign-out takes longer. Nobody waits longer for a tab that hangs, or for one whose server is slow. */
const PATIENCE_MS = SIGN_OUT_LIMIT_MS + 1000;

/**
 * The browser keeps the session cookie, out of reach of any script, so five plain requests are all that the sign-in
 * library would do here at thirty times the weight. A sign-out that was lost or refused leaves that cookie behind: until the
 * server has ended the session nobody counts as signed in, and the next session read or sign-in repeats it.
 */
export function createAuthClient({ baseURL, send }: AuthClientOptions): AuthClient {
  let reads = new AbortController();
  /** A late answer to a session read brings a cookie along: it would take the place of the next session's. */
  const dropSessionReads = () => {
    reads.abort();
    reads = new AbortController();
  };

  async function ask<Data>(path: string, body?: object, signal?: AbortSignal): Promise<AuthAnswer<Data>> {
    const post = body && { method: "POST", headers: { "content-type": "application/json" }, body: JSON.stringify(body) };
    // It ends with its page: an answer that comes after that would still take the next session's cookie.
    const response = await send(baseURL + path, { ...post, signal, keepalive: false });
    // An empty one would pass for "nobody is signed in".
    const told = await response.json().catch(throwNoAnswer);
    return response.ok ? { data: told as Data, error: null } : { data: null, error: { ...(told as AuthFailure), status: response.status } };
  }

  /** What the storage did not take, as on a full disk. It counts in this tab, and holds up no request. */
  let unstored: boolean | undefined;
  const noteSignOut = async (isUnconfirmed: boolean) => {
    const { setItem, deleteItem } = secureStorage;
    const change = isUnconfirmed ? setItem(UNCONFIRMED_SIGN_OUT, "1") : deleteItem(UNCONFIRMED_SIGN_OUT);
    unstored = await change.then(
      () => undefined,
      () => isUnconfirmed,
    );
  };
  const isSignOutUnconfirmed = async () => unstored ?? (await secureStorage.getItem(UNCONFIRMED_SIGN_OUT).catch(() => null)) !== null;

  async function endSession(): Promise<AuthAnswer<unknown>> {
    dropSessionReads();
    await noteSignOut(true);
    const answer = await ask("/sign-out", {}, answerLimit(SIGN_OUT_LIMIT_MS));
    if (!answer.error) await noteSignOut(false);
    return answer;
  }

  let repeated: Promise<unknown> | undefined;
  const repeatSignOut = () => {
    // Another tab may be at it, or have signed in whoever came next: the same request would throw them out.
    repeated ??= navigator.locks
      .request(CHANGE, { ifAvailable: true }, async (lock) => lock && (await isSignOutUnconfirmed()) && endSession())
      .catch(() => undefined)
      .finally(() => {
        repeated = undefined;
      });
    return repeated;
  };

  /** A new session takes the place of the old cookie, whether or not the old session was ended. */
  async function signIn<Data>(path: string, body: object): Promise<AuthAnswer<Data>> {
    // Also for one under way: its late answer would take the new cookie.
    if (repeated || (await isSignOutUnconfirmed())) await repeatSignOut();
    return takeTurn(async () => {
      const answer = await ask<Data>(path, body);
      dropSessionReads();
      if (!answer.error) await noteSignOut(false);
      return answer;
    });
  }

  return {
    getCookie: async () => "",
    async getSession() {
      if (!(await isSignOutUnconfirmed())) return ask("/get-session", undefined, AbortSignal.any([reads.signal, answerLimit(SESSION_LIMIT_MS)]));
      // Whatever becomes of it, nobody is signed in: no screen waits for it.
      void repeatSignOut();
      return { data: null, error: null };
    },
    emailOtp: { sendVerificationOtp: (input) => ask("/email-otp/send-verification-otp", input) },
    signIn: {
      emailOtp: (input) => signIn<{ user: AuthUser }>("/sign-in/email-otp", input),
      social: (input) => signIn<{ redirect: boolean; user?: AuthUser }>("/sign-in/social", input),
    },
    signOut: () => takeTurn(endSession),
  };
}

async function takeTurn<Result>(work: () => Promise<Result>): Promise<Result> {
  const release = await takeLockSoon(CHANGE, PATIENCE_MS);
  return work().finally(release);
}
