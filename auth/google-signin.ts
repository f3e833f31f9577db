/*
 * Gets an identity token from the phone's Google sign-in, and words the failures of the phone and
 * of the service that receives the token. requestGoogleIdToken answers with a token, a closed
 * sheet or a message to show. Native failures find their sentence in NATIVE_COPY by code, while
 * refusals by the service are sorted by what readFailure makes of them. Signing in and signing out
 * share the same client identifiers, and either accepts a module from the caller in place of the
 * loaded one.
 */
import { fieldsOf } from "@/api/fields-of";
import { readFailure } from "@/api/read-failure";
import { buildSettings } from "@/platform/device/build-settings";
import { type GoogleSignIn, loadGoogleSignIn } from "@/platform/device/google-sign-in";

/**
 * Callers check ok first and kind second; only the message case carries words for the screen.
 */
type GoogleIdTokenResult =
  | { ok: true; idToken: string }
  /** The Google sheet was closed: nothing is to be said. */
  | { ok: false; kind: "cancelled" }
  | { ok: false; kind: "message"; message: string };

export const googleNotApprovedCopy = "This Google account isn't set up for a gym yet. Ask your gym owner for an invitation, or ask Tovrek to approve your gym.";

const NOT_COMPLETED = "Google sign-in could not be completed. Try again or use an email code instead.";

/** Null when this build has no Google sign-in. */
export function googleWebClientId(): string | null {
  const setting = buildSettings.googleWebClientId as string | undefined;
  // A setting of nothing but spaces counts as absent.
  return setting?.trim() || null;
}

/** Lets the person choose a Google account, always from none remembered. The token goes to the sign-in service and nowhere else. */
export async function requestGoogleIdToken(native?: GoogleSignIn): Promise<GoogleIdTokenResult> {
  const webClientId = googleWebClientId();
  // This comes before the module is loaded, so a build without the identifier does not touch it
  // here.
  if (!webClientId) return failed("Google sign-in is not configured in this build. Use an email code instead.");
  try {
    const google = native ?? (await loadGoogleSignIn());
    if (!google) return failed(NOT_COMPLETED);
    // The module must know the client identifiers before signIn, since the token is issued for
    // them.
    google.configure(clientsOf(webClientId));
    await google.hasPlayServices({ showPlayServicesUpdateDialog: true });
    // A remembered account could be taken again without a choice. If forgetting it fails, the
    // sign-in still goes on: the rejection is dropped here and does not reach the catch below.
    await google.signOut().catch(() => undefined);
    const answer = await google.signIn();
    // Here the closed sheet is an ordinary answer. A cancellation that is thrown goes to the catch
    // instead and gets a sentence.
    if (answer.type === "cancelled") return { ok: false, kind: "cancelled" };
    // getTokens is asked only when the answer has no token. Its rejection becomes null, so the
    // person reads that no token came, not the sentence of a native failure.
    const idToken = answer.data?.idToken || (await google.getTokens().catch(() => null))?.idToken;
    return idToken ? { ok: true, idToken } : failed("Google did not return an identity token. Try again.");
  } catch (failure) {
    return failed(mapNativeThrow(failure));
  }
}

/** An iPhone needs a client identifier of its own too. */
const clientsOf = (webClientId: string) => ({ webClientId, iosClientId: buildSettings.googleIosClientId });

/** The sentence for a failure of the phone's Google sign-in. A cancellation that was thrown gets one too. */
export function mapNativeThrow(failure: unknown): string {
  const { code, message } = fieldsOf(failure);
  // Numbers and strings are brought to one form: 10 and "10" both give "10", and
  // "sign_in_cancelled" gives "SIGN_IN_CANCELLED", as the table spells it. A code of any other
  // type becomes empty and ends at the general sentence.
  const name = (typeof code === "number" ? String(code) : typeof code === "string" ? code : "").toUpperCase();
  // The message is looked at before the code, so DEVELOPER_ERROR in it wins over whatever code
  // came along.
  if (typeof message === "string" && message.includes("DEVELOPER_ERROR")) return NATIVE_COPY.DEVELOPER_ERROR;
  // Numeric keys of an object are strings, so "7" finds the entry written as 7.
  return Object.hasOwn(NATIVE_COPY, name) ? NATIVE_COPY[name as keyof typeof NATIVE_COPY] : NOT_COMPLETED;
}

/** The sentence for a Google token that the sign-in service refused. */
export function mapGoogleSocialError(error: unknown): string {
  const { kind, code } = readFailure(error);
  if (kind === "no-answer") return "The API could not be reached from this device.";
  // A refusal as unauthorized means an account without approval only with this code; a plain 401
  // ends at the general sentence.
  if (kind === "forbidden" || (kind === "unauthorized" && code === "OAUTH_LINK_ERROR")) return googleNotApprovedCopy;
  if (kind === "too-many" || code === "TOO_MANY_ATTEMPTS") return "Too many attempts. Wait a few minutes and try again.";
  return NOT_COMPLETED;
}

/** Never fails. */
export async function signOutGoogleAccount(native?: GoogleSignIn): Promise<void> {
  try {
    const google = native ?? (await loadGoogleSignIn());
    const webClientId = googleWebClientId();
    // Without an identifier the module stays unconfigured, but the sign-out is tried all the same.
    if (webClientId) google?.configure(clientsOf(webClientId));
    await google?.signOut();
  } catch {
    // A phone without Google services has no account to sign out.
  }
}

/**
 * These sentences must stand above NATIVE_COPY, which reads them while the module loads. The
 * functions further up may use that table because they run only later.
 */
const UNREGISTERED_COPY =
  "Google sign-in could not be completed (code: DEVELOPER_ERROR / 10). This app isn't registered with Google yet: the Android OAuth client's package name or SHA-1 doesn't match, or it's in a different Google Cloud project than the web client. An owner can fix this in the Google Cloud console; meanwhile use an email code instead.";
const RUNNING_COPY = "Google sign-in is already running (code: IN_PROGRESS). Wait a moment and try again.";
const REFUSED_COPY =
  "Google sign-in could not be completed (code: 12500). Google refused this app: if the OAuth consent screen is still in Testing mode, the Google account must be added as a test user or the consent screen published. Or use an email code instead.";
const DISMISSED_COPY = "The Google sign-in was dismissed before it finished (code: 12501). Try again or use an email code instead.";

/**
 * The code is shown as it is passed in, with name and number together, as in "NETWORK_ERROR / 7",
 * so both keys of a failure share one sentence.
 */
function connectionCopy(code: string): string {
  return `Google sign-in could not be completed (code: ${code}). Check the connection and try again, or use an email code instead.`;
}

/** Android gives numbers, iOS names. */
const NATIVE_COPY = {
  DEVELOPER_ERROR: UNREGISTERED_COPY,
  10: UNREGISTERED_COPY,
  PLAY_SERVICES_NOT_AVAILABLE: "Google sign-in needs Google Play services on this device (code: PLAY_SERVICES_NOT_AVAILABLE). Use an email code instead.",
  IN_PROGRESS: RUNNING_COPY,
  ASYNC_OP_IN_PROGRESS: RUNNING_COPY,
  12502: RUNNING_COPY,
  SIGN_IN_REQUIRED: connectionCopy("SIGN_IN_REQUIRED / 4"),
  4: connectionCopy("SIGN_IN_REQUIRED / 4"),
  NETWORK_ERROR: connectionCopy("NETWORK_ERROR / 7"),
  7: connectionCopy("NETWORK_ERROR / 7"),
  SIGN_IN_FAILED: REFUSED_COPY,
  12500: REFUSED_COPY,
  SIGN_IN_CANCELLED: DISMISSED_COPY,
  12501: DISMISSED_COPY,
};

function failed(message: string): GoogleIdTokenResult {
  return { ok: false, kind: "message", message };
}
