/*
 * Runs requestGoogleIdToken against a fake of the phone's module, which notes its calls in order
 * and whose answers a test can replace. The last test checks which sentence a failure of the phone
 * or of the service gets.
 */
import type { GoogleSignIn } from "@/platform/device/google-sign-in";
import { googleNotApprovedCopy, mapGoogleSocialError, mapNativeThrow, requestGoogleIdToken } from "./google-signin";

// Jest moves this call above the imports, so the tested module reads these settings. The spaces
// around web-client are there to be trimmed.
jest.mock("@/platform/device/build-settings", () => ({
  buildSettings: { googleWebClientId: " web-client ", googleIosClientId: "ios-client" },
  applicationConfig: {},
}));

/** The phone's module, which notes what it is asked. */
function phoneGoogle(answers: Partial<Record<"signIn" | "getTokens" | "signOut" | "hasPlayServices", () => unknown>>) {
  const steps: string[] = [];
  // The returned function is async, so an answer that throws becomes a rejected promise, which is
  // what the tested code catches on signOut and getTokens.
  const step = (name: keyof typeof answers, usual: unknown) => async () => {
    steps.push(name);
    return answers[name] ? answers[name]() : usual;
  };
  const google = {
    configure: ({ webClientId, iosClientId }: { webClientId: string; iosClientId?: string }) => steps.push(`configure ${webClientId} ${iosClientId}`),
    hasPlayServices: step("hasPlayServices", true),
    signOut: step("signOut", null),
    signIn: step("signIn", { type: "success", data: { idToken: "token" } }),
    getTokens: step("getTokens", { idToken: "later" }),
  } as unknown as GoogleSignIn;
  return { google, steps };
}

const fail = (failure: unknown) => () => {
  throw failure;
};

test("each sign-in starts from no remembered account, also when that cannot be forgotten", async () => {
  const { google, steps } = phoneGoogle({ signOut: fail(new Error("nobody")) });
  expect(await requestGoogleIdToken(google)).toEqual({ ok: true, idToken: "token" });
  // web-client arrives without its spaces, and getTokens is not called because signIn already
  // brought a token.
  expect(steps).toEqual(["configure web-client ios-client", "hasPlayServices", "signOut", "signIn"]);
});

// An answer that a case leaves out keeps its usual result: in the second case signIn brings no
// token, so getTokens supplies "later".
test.each([
  ["a closed sheet says nothing", { signIn: () => ({ type: "cancelled" }) }, { ok: false, kind: "cancelled" }],
  ["a token may come later", { signIn: () => ({ type: "success", data: {} }) }, { ok: true, idToken: "later" }],
  [
    "no token at all is told",
    { signIn: () => ({ type: "success", data: null }), getTokens: fail(new Error("none")) },
    { ok: false, kind: "message", message: "Google did not return an identity token. Try again." },
  ],
  [
    "a thrown cancellation gets its sentence",
    { signIn: fail({ code: "sign_in_cancelled" }) },
    { ok: false, kind: "message", message: expect.stringContaining("12501") },
  ],
])("%s", async (_rule, answers, outcome) => expect(await requestGoogleIdToken(phoneGoogle(answers).google)).toEqual(outcome));

test("failures of the phone and of the service have their sentences", () => {
  // The pattern picks the code out of each sentence. "constructor" and null end at the general
  // sentence, which names no code, hence undefined.
  expect(
    [{ code: 10 }, { message: "x DEVELOPER_ERROR y" }, { code: "7" }, { code: "constructor" }, null].map(
      (failure) => /\(code: ([^)]*)\)/.exec(mapNativeThrow(failure))?.[1],
    ),
  ).toEqual(["DEVELOPER_ERROR / 10", "DEVELOPER_ERROR / 10", "NETWORK_ERROR / 7", undefined, undefined]);
  expect(mapGoogleSocialError({ status: 401, code: "OAUTH_LINK_ERROR" })).toBe(googleNotApprovedCopy);
  expect(mapGoogleSocialError({ status: 401 })).toBe("Google sign-in could not be completed. Try again or use an email code instead.");
  // This failure has no status and is read as no-answer, which is decided before its code is
  // looked at.
  expect(mapGoogleSocialError({ code: "TOO_MANY_ATTEMPTS" })).toBe("The API could not be reached from this device.");
});
