import { secureStorage } from "@/platform/storage/secure-storage";
import { answerLimit, SIGN_OUT_LIMIT_MS } from "./answer-limit";
import type { AuthAnswer, AuthClient, AuthClientOptions, AuthFailure, AuthSession, AuthUser } from "./auth-client-types";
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

  /** Whether the server knows of every sign-out. */
  async function confirmSignOut(): Promise<boolean> {
    if ((await secureStorage.getItem(UNCONFIRMED_SIGN_OUT)) === null) return true;
    await signOut().catch(() => undefined);
    return (await secureStorage.getItem(UNCONFIRMED_SIGN_OUT)) === null;
  }

  /** A new session takes the place of the old cookie, whether or not the old session was ended. */
  async function signIn<Data>(path: string, body: object): Promise<AuthAnswer<Data>> {
    await confirmSignOut();
    const answer = await ask<Data>(path, body);
    dropSessionReads();
    if (!answer.error) await secureStorage.deleteItem(UNCONFIRMED_SIGN_OUT);
    return answer;
  }

  return {
    getCookie: async () => "",
    getSession: async () =>
      (await confirmSignOut())
        ? ask<AuthSession | null>("/get-session", undefined, AbortSignal.any([reads.signal, answerLimit()]))
        : { data: null, error: null },
    emailOtp: { sendVerificationOtp: (input) => ask("/email-otp/send-verification-otp", input) },
    signIn: {
      emailOtp: (input) => signIn<{ user: AuthUser }>("/sign-in/email-otp", input),
      social: (input) => signIn<{ redirect: boolean; user?: AuthUser }>("/sign-in/social", input),
    },
    signOut,
  };
}
