import { createAuthClient as createClient } from "better-auth/client";
import { emailOTPClient } from "better-auth/client/plugins";
import type { AuthAnswer, AuthClient, AuthClientOptions } from "./auth-client-types";
import { sendHttp } from "./http";
import { secureStorage } from "./secure-storage";

/** Stands while the server may not know of a sign-out. */
const UNCONFIRMED_SIGN_OUT = "tovrek_sign_out_unconfirmed";

/**
 * The browser keeps the session cookie, out of reach of any script. A sign-out that got no answer therefore leaves it
 * behind: until the server has heard of it nobody counts as signed in, and the next session read or sign-in repeats it.
 */
export function createAuthClient({ baseURL }: AuthClientOptions): AuthClient {
  const client = createClient({
    baseURL,
    disableDefaultFetchPlugins: true,
    fetchOptions: { customFetchImpl: sendHttp },
    plugins: [emailOTPClient()],
  });

  async function signOut(): Promise<AuthAnswer<unknown>> {
    await secureStorage.setItem(UNCONFIRMED_SIGN_OUT, "1");
    const answer = await client.signOut();
    if (!answer.error || answer.error.status < 500) await secureStorage.deleteItem(UNCONFIRMED_SIGN_OUT);
    return answer;
  }

  /** Whether the server knows of every sign-out. */
  async function confirmSignOut(): Promise<boolean> {
    if ((await secureStorage.getItem(UNCONFIRMED_SIGN_OUT)) === null) return true;
    await signOut().catch(() => undefined);
    return (await secureStorage.getItem(UNCONFIRMED_SIGN_OUT)) === null;
  }

  /** A new session takes the place of the old cookie, whether or not the old session was ended. */
  async function signIn<Data>(request: () => Promise<AuthAnswer<Data>>): Promise<AuthAnswer<Data>> {
    await confirmSignOut();
    const answer = await request();
    if (!answer.error) await secureStorage.deleteItem(UNCONFIRMED_SIGN_OUT);
    return answer;
  }

  return {
    getCookie: async () => "",
    getSession: async () => ((await confirmSignOut()) ? client.getSession() : { data: null, error: null }),
    emailOtp: client.emailOtp,
    signIn: {
      emailOtp: (input) => signIn(() => client.signIn.emailOtp(input)),
      social: (input) => signIn(() => client.signIn.social(input)),
    },
    signOut,
  };
}
