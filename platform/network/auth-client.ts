import { expoClient } from "@better-auth/expo/client";
import { createAuthClient as createClient } from "better-auth/client";
import type { emailOTPClient } from "better-auth/client/plugins";
import * as SecureStore from "expo-secure-store";
import { KEY_STORE_OPTIONS, phoneKeyStore } from "@/platform/storage/phone-key-store";
import { answerLimit, SESSION_LIMIT_MS, SIGN_OUT_LIMIT_MS } from "./answer-limit";
import type { AuthClient, AuthClientOptions } from "./auth-client-types";
import { NoAnswerError, throwNoAnswer } from "./no-answer";

/** The library asks for all four and uses the last two, which alone know what is remembered. */
const storage = {
  getItem: (key: string) => SecureStore.getItem(key, KEY_STORE_OPTIONS),
  setItem: (key: string, value: string) => SecureStore.setItem(key, value, KEY_STORE_OPTIONS),
  getItemAsync: phoneKeyStore.getItem,
  setItemAsync: phoneKeyStore.setItem,
};

/** Only tells the client of the server's operations by code. The package's own brings all its other plugins along. */
const emailCodes = { id: "email-otp", $InferServerPlugin: {} } as ReturnType<typeof emailOTPClient>;

/** Keeps the session cookie in secure storage, where a sign-out empties it before it asks the server. */
export function createAuthClient({ baseURL, scheme, send }: AuthClientOptions): AuthClient {
  /** Counts sign-outs from their start, and sign-ins from their answer. */
  let changes = 0;
  /**
   * The library stores the cookie of any answer: one that a sign-out or a sign-in has overtaken would bring the old session back, or
   * end the new one. It also sends a signal of its own along, which would never end a request.
   */
  const sendWithin = (limit?: () => AbortSignal, changesSession = false) => ({
    customFetchImpl: async (request: string | URL | Request, init?: RequestInit) => {
      const changesBefore = changes;
      const response = await send(request, { ...init, signal: limit?.() });
      if (changesBefore !== changes) throw new NoAnswerError("The session has changed meanwhile");
      if (changesSession && response.ok) changes += 1;
      return response;
    },
  });
  const asSessionRead = { fetchOptions: sendWithin(() => answerLimit(SESSION_LIMIT_MS)) };
  const asSignIn = { fetchOptions: sendWithin(undefined, true) };
  const client = createClient({
    baseURL,
    disableDefaultFetchPlugins: true,
    fetchOptions: sendWithin(),
    plugins: [
      // Its own copy of the session holds more than the offline start needs, and in pieces when it is long.
      expoClient({ scheme, storage, storagePrefix: "tovrek", cookiePrefix: "tovrek_session", disableCache: true }),
      emailCodes,
    ],
  });
  // The client makes its operations up when they are asked for, so it cannot be copied.
  const { getCookie, getSession, emailOtp, signIn, signOut } = client;
  return {
    getCookie,
    async getSession() {
      // Without a cookie the server could only say that nobody is signed in, and staff would wait for that over a dead connection.
      const isAnybody = await getCookie().catch(throwNoAnswer);
      return isAnybody ? getSession(asSessionRead).catch(throwNoAnswer) : { data: null, error: null };
    },
    emailOtp: { sendVerificationOtp: (input) => emailOtp.sendVerificationOtp(input).catch(throwNoAnswer) },
    signIn: {
      emailOtp: (input) => signIn.emailOtp({ ...input, ...asSignIn }).catch(throwNoAnswer),
      social: (input) => signIn.social({ ...input, ...asSignIn }).catch(throwNoAnswer),
    },
    signOut() {
      changes += 1;
      return signOut({ fetchOptions: sendWithin(() => answerLimit(SIGN_OUT_LIMIT_MS)) }).catch(throwNoAnswer);
    },
  };
}
