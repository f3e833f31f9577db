import { secureStorage } from "@/platform/storage/secure-storage";
import { answerLimit, SESSION_LIMIT_MS, SIGN_OUT_LIMIT_MS } from "./answer-limit";
import type { AuthAnswer, AuthClient, AuthClientOptions, AuthFailure, AuthUser } from "./auth-client-types";
import { throwNoAnswer } from "./no-answer";

/** Stands while the server may not know of a sign-out. */
const UNCONFIRMED_SIGN_OUT = "tovrek_sign_out_unconfirmed";

/**
 * The browser keeps the session cookie, out of reach of any script, so five plain requests are all that the sign-in
 * library would do here at thirty times the weight. A sign-out that got no answer leaves that cookie behind: until the
 * server has heard of it nobody counts as signed in, and the next session read or sign-in repeats it.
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
    const response = await send(baseURL + path, { ...post, signal });
    // An empty one would pass for "nobody is signed in".
    const told = await response.json().catch(throwNoAnswer);
    return response.ok ? { data: told as Data, error: null } : { data: null, error: { ...(told as AuthFailure), status: response.status } };
  }

  async function signOut(): Promise<AuthAnswer<unknown>> {
    dropSessionReads();
    await secureStorage.setItem(UNCONFIRMED_SIGN_OUT, "1");
    const answer = await ask("/sign-out", {}, answerLimit(SIGN_OUT_LIMIT_MS));
    if (!answer.error?.status || answer.error.status < 500) await secureStorage.deleteItem(UNCONFIRMED_SIGN_OUT);
    return answer;
  }

  let repeated: Promise<unknown> | undefined;
  const isSignOutUnconfirmed = async () => (await secureStorage.getItem(UNCONFIRMED_SIGN_OUT)) !== null;
  const repeatSignOut = () => {
    repeated ??= signOut()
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
    const answer = await ask<Data>(path, body);
    dropSessionReads();
    if (!answer.error) await secureStorage.deleteItem(UNCONFIRMED_SIGN_OUT);
    return answer;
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
    signOut,
  };
}
