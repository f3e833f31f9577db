import { isNetworkError } from "@/api/api-outcome";
import { askOnce } from "@/api/ask-once";
import { readCachedOfflineSession, SESSION_CACHE_KEY } from "@/api/cached-session";
import { readFailure } from "@/api/read-failure";
import { endStaffSession, establishStaffSession, getStaffSessionEpoch } from "@/api/session-epoch";
import { staffAuthClient } from "@/api/staff-auth";
import {
  clearOnlineValidation,
  forgetSessionAccount,
  markBindingUnconfirmed,
  readLastOnlineValidatedAt,
  readSessionAccount,
} from "@/data/local/scopes/session-account";
import type { AuthClient, AuthUser } from "@/platform/network/auth-client-types";
import { NoAnswerError } from "@/platform/network/no-answer";
import { answeredSoon } from "@/platform/network/silent-connection";
import { withoutOthers } from "@/platform/storage/device-lock";
import { eraseDeletedItems, secureStorage } from "@/platform/storage/secure-storage";
import { bindAccount, nameAccount, whenAccountBound } from "./bind-account";
import { mapGoogleSocialError, signOutGoogleAccount } from "./google-signin";
import { clearSelectedBusinessId } from "./selected-gym";
import { decideOfflineSession, type SessionProbe, type StaffSessionState } from "./staff-offline-session";

/** The outcome of a sign-in or sign-out step, with a sentence for the person when it failed. */
export type StaffActionResult = { ok: true } | { ok: false; message: string };

/** `state` is what the screen shows from now on; without one it stays as it was. */
export type SignInOutcome = { result: StaffActionResult; state?: StaffSessionState };

const UNREACHABLE_COPY = "The API could not be reached from this device.";
const UNREACHABLE: StaffActionResult = { ok: false, message: UNREACHABLE_COPY };

let signOut: Promise<StaffActionResult> | null = null;
let signedOut = false;

/**
 * True from before the first step of a sign-out until somebody is signed in again. Whatever is drawn meanwhile must
 * start no sync: it would bring back the copy that the sign-out removes.
 */
export function hasSignedOut(): boolean {
  return signedOut;
}

/** True from before the first step of a sign-out until its last one has ended, failed or not. */
export function isSigningOut(): boolean {
  return signOut !== null;
}

/**
 * Asks the server who is signed in and binds the phone to that account. It waits for the end of a sign-out; an answer
 * that a change of the session has overtaken is dropped and asked for again.
 */
export async function probeStaffSession(): Promise<SessionProbe> {
  for (;;) {
    while (signOut) await signOut;
    const epoch = getStaffSessionEpoch();
    const isCurrent = () => epoch === getStaffSessionEpoch();
    const probe = await readSession(isCurrent);
    if (!isCurrent()) continue;
    if (probe.kind === "offline") nameAccount(probe.accountId);
    if (probe.kind === "online" || probe.kind === "offline") signedOut = false;
    return probe;
  }
}

async function readSession(isCurrent: () => boolean): Promise<SessionProbe> {
  if (!staffAuthClient) return { kind: "unavailable" };
  // Beside the server's answer, not after it: a phone's key store may be slow.
  const stored = readOfflineFacts();
  const mayGoOnOffline = async () => decideOfflineProbe(new NoAnswerError("late"), await stored) !== null && (await holdsGym());
  const { data, error } = await answeredSoon(askForSession(), mayGoOnOffline).catch((failure: unknown) => ({ data: null, error: failure ?? {} }));
  if (error) return decideOfflineProbe(error, await stored) ?? { kind: "unavailable" };
  if (!data?.user) return { kind: "signed-out" };
  if (isCurrent()) await bindAccount(data.user.id);
  return { kind: "online", email: data.user.email ?? null, name: data.user.name ?? null };
}

const askForSession = askOnce(async () => staffAuthClient!.getSession());

async function holdsGym(): Promise<boolean> {
  const engine = await import("@/data/local/scopes/scope-decisions");
  return (await engine.readSessionBoundLastScope()) !== null;
}

async function readOfflineFacts() {
  const [storedAccountId, cached, lastOnlineValidation] = await Promise.all([readSessionAccount(), readCachedOfflineSession(), readLastOnlineValidatedAt()]);
  return { storedAccountId, cached, lastOnlineValidation };
}

/** Null unless the phone may go on without the server. */
function decideOfflineProbe(error: unknown, facts: Awaited<ReturnType<typeof readOfflineFacts>>): SessionProbe | null {
  const { offline, accountId, email, name } = decideOfflineSession({ ...facts, networkError: isNetworkError(error), nowMs: Date.now() });
  return offline ? { kind: "offline", accountId, email, name } : null;
}

export async function sendSignInCode(email: string): Promise<StaffActionResult> {
  try {
    if (!staffAuthClient) return UNREACHABLE;
    const { error } = await staffAuthClient.emailOtp.sendVerificationOtp({ email, type: "sign-in" });
    return error ? { ok: false, message: messageForError(error) } : { ok: true };
  } catch {
    return UNREACHABLE;
  }
}

export function signInWithCode(email: string, code: string): Promise<SignInOutcome> {
  return signInWith(async (client) => {
    const { data, error } = await client.signIn.emailOtp({ email, otp: code });
    return error ? { result: { ok: false, message: messageForError(error) } } : confirmSignIn(CODE_COPY, data?.user);
  });
}

export function signInWithGoogleToken(idToken: string): Promise<SignInOutcome> {
  return signInWith(async (client) => {
    const { data, error } = await client.signIn.social({ provider: "google", idToken: { token: idToken } });
    return error ? { result: { ok: false, message: mapGoogleSocialError(error) } } : confirmSignIn(GOOGLE_COPY, data?.user);
  });
}

/** Another tab would go on in the gym of one account with the session of another. */
async function signInWith(signIn: (client: AuthClient) => Promise<SignInOutcome>): Promise<SignInOutcome> {
  const client = staffAuthClient;
  if (!client) return { result: UNREACHABLE };
  return withoutOthers(() => {
    // The session changes before the answer is known here, and it may be another account's: a pull for the one before would
    // be refused, and the refusal wipes its copy.
    markBindingUnconfirmed();
    return signIn(client);
  }).catch(() => ({ result: UNREACHABLE }));
}

type ConfirmationCopy = { unconfirmed: string; notSaved: string };

const CODE_COPY: ConfirmationCopy = {
  unconfirmed: "Your code was accepted, but the session could not be confirmed. Tap Try again before requesting another code.",
  notSaved: "Your code was accepted, but no saved session was found. Request a new code and try again.",
};
const GOOGLE_COPY: ConfirmationCopy = {
  unconfirmed: "Google verified your account, but the session could not be confirmed. Try again.",
  notSaved: "Google verified your account, but no saved session was found. Try again.",
};

/** Only a session that can be read again counts as a sign-in. */
async function confirmSignIn(copy: ConfirmationCopy, named?: AuthUser): Promise<SignInOutcome> {
  if (named) nameAccount(named.id);
  establishStaffSession();
  const { data, error } = await staffAuthClient!.getSession();
  if (error) return { result: { ok: false, message: copy.unconfirmed }, state: { status: "unavailable" } };
  if (!data?.user) return { result: { ok: false, message: copy.notSaved } };
  await bindAccount(data.user.id);
  signedOut = false;
  const { email, name } = named ?? data.user;
  return { result: { ok: true }, state: { status: "signed-in", email: email ?? null, name: name ?? null } };
}

/** The sentence for a refused code request or code. */
export function messageForError(error: unknown): string {
  const { kind, code } = readFailure(error);
  if (kind === "too-many" || code === "TOO_MANY_ATTEMPTS") return "Too many attempts. Wait a few minutes before requesting another code.";
  if (kind === "unauthorized" || code === "INVALID_OTP" || code === "OTP_EXPIRED") return "That code is not valid, has expired, or was already used.";
  if (kind === "no-answer") return UNREACHABLE_COPY;
  return "Sign-in could not be completed. Try again.";
}

/** Ends the session on this phone, then on the server. A second call joins the sign-out under way. */
export function signOutStaff(): Promise<StaffActionResult> {
  if (!staffAuthClient) return Promise.resolve(UNREACHABLE);
  if (signOut) return signOut;
  signedOut = true;
  // The first step comes a moment later, when whoever hears of it already finds the sign-out under way.
  signOut = Promise.resolve()
    .then(() => withoutOthers(endSession))
    .finally(() => {
      signOut = null;
    });
  return signOut;
}

/**
 * The order keeps the phone clean: nobody counts as signed in while the gym's copies go, and the server, which may be
 * slow or out of reach, comes last. Every step runs, whatever became of the one before.
 */
async function endSession(): Promise<StaffActionResult> {
  endStaffSession();
  await signOutGoogleAccount();
  await whenAccountBound();
  await import("@/data/local/scopes/scope-wipes").then((engine) => engine.wipeScopesOnSignOut()).catch(() => undefined);
  await forgetSessionAccount();
  await clearOnlineValidation();
  await import("@/data/local/scopes/photo-cache").then((photos) => photos.clearMemberPhotoCache()).catch(() => undefined);
  await secureStorage.deleteItem(SESSION_CACHE_KEY).catch(() => undefined);
  await eraseDeletedItems().catch(() => undefined);
  const result = await endServerSession();
  // The next account starts with a gym of its own.
  clearSelectedBusinessId();
  endStaffSession();
  return result;
}

async function endServerSession(): Promise<StaffActionResult> {
  try {
    const { error } = await staffAuthClient!.signOut();
    return error ? { ok: false, message: NOT_CONFIRMED } : { ok: true };
  } catch {
    return UNREACHABLE;
  }
}

const NOT_CONFIRMED = "This device cleared its saved session, but the server could not confirm sign-out. The server session may remain valid until it expires.";
