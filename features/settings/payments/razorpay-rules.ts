/*
 * Holds the rules and texts for a gym's Razorpay setup, as functions that keep no state. A draft
 * is checked by `validateRazorpayForm` and turned into a request body by `razorpaySaveInput`; both
 * trim the key id and leave secrets as typed. `credentialFingerprint` hashes that body, so a
 * repeat of the same save can be recognised. Whether credentials are already stored decides what
 * may stay blank and what is sent. The other functions word the status, the outcome of a save and
 * the received events.
 */
import * as v from "valibot";
import type { FailureKind } from "@/api/read-failure";
import { razorpayKeyIdSchema, razorpaySecretSchema } from "@/contracts/payments/razorpay-fields";
import { fnv1aHex } from "@/data/local/scopes/scope-store";
import { formatDateTime } from "@/ui/text/display-dates";
import { paymentCollectionWay, razorpayNotEnabledCopy } from "./payment-way-rules";

export type RazorpayMode = "test" | "live";

export type RazorpayCredentialDraft = { mode: RazorpayMode; keyId: string; keySecret: string; webhookSecret: string };

export const emptyRazorpayForm: RazorpayCredentialDraft = { mode: "test", keyId: "", keySecret: "", webhookSecret: "" };

type ConfigStatus = { configured: boolean; mode: RazorpayMode | null; keyIdLast4: string | null };

/**
 * A `config` of null means that it is not known yet: the stored credentials then read "Checking…"
 * instead of "Not configured".
 */
type StatusInput = { collectionMode: string; razorpayAvailable: boolean; config: ConfigStatus | null };

/**
 * The announcement takes the first reason that holds: server switch off, gym collecting another
 * way, credentials stored or not. A gym on cash therefore hears about its collection mode even
 * when credentials are stored.
 */
export function razorpayStatusView({ collectionMode, razorpayAvailable, config }: StatusInput) {
  const way = paymentCollectionWay(collectionMode).label;
  const configured = config?.configured ?? false;
  return {
    facts: [
      { label: "Gym collection mode", value: way },
      { label: "Stored credentials", value: config ? storedCredentialsLabel(config) : "Checking…" },
      { label: "Server switch", value: razorpayAvailable ? "Enabled on this server" : "Not enabled on this server yet" },
    ],
    announcement: !razorpayAvailable
      ? razorpayNotEnabledCopy
      : !razorpayCredentialsVisible(collectionMode)
        ? `Razorpay is enabled on this server, but this gym collects through ${way}.`
        : configured
          ? "Razorpay is enabled on this server and this gym collects through it."
          : "Razorpay is enabled on this server. Add credentials to start.",
    serverEnabled: razorpayAvailable,
    credentialsConfigured: configured,
  };
}

function storedCredentialsLabel({ configured, mode, keyIdLast4 }: ConfigStatus): string {
  if (!configured) return "Not configured";
  // Null parts drop out before joining: mode "live" with last four "1234" gives "Configured (live
  // mode, key ending 1234)", the mode alone gives "Configured (live mode)".
  const details = [mode && `${mode} mode`, keyIdLast4 && `key ending ${keyIdLast4}`].filter(Boolean).join(", ");
  return details ? `Configured (${details})` : "Configured";
}

/**
 * Compares the raw mode, not its label, so rewording the label cannot hide the credentials.
 */
export function razorpayCredentialsVisible(collectionMode: string): boolean {
  return collectionMode === "razorpay";
}

/** Everything that is wrong with the form. The first save needs all credentials, a later one any of them; secrets are never trimmed. */
export function validateRazorpayForm({ mode, keyId, keySecret, webhookSecret }: RazorpayCredentialDraft, configured: boolean): string[] {
  const id = keyId.trim();
  const errors: string[] = [];
  // A blank key id is let through just when credentials are stored; on a first save it goes to the
  // schema and is refused there.
  if (id || !configured) {
    // The format comes first, so one key id gives one error at most. The mode is the second part:
    // "rzp_test_abc123" splits into "rzp", "test" and "abc123", which does not fit a draft in live
    // mode.
    if (!v.is(razorpayKeyIdSchema, id)) errors.push("Enter the Razorpay key id, like rzp_test_… or rzp_live_….");
    else if (id.split("_")[1] !== mode) errors.push(`This key id is not a ${mode}-mode key.`);
  }
  // Blank stands for keeping the stored secret and so passes once there is one. A secret made of
  // spaces is not blank here and has to satisfy the schema.
  const isAccepted = (secret: string) => (configured && !secret) || v.is(razorpaySecretSchema, secret);
  if (!isAccepted(keySecret)) errors.push("Enter the key secret (8–255 visible characters).");
  if (!isAccepted(webhookSecret)) errors.push("Enter the webhook secret (8–255 visible characters).");
  // With stored credentials an entirely blank draft passes the three checks above; without this
  // one a save that replaces nothing would go out.
  if (configured && !id && !keySecret && !webhookSecret) errors.push("Enter at least one credential to replace.");
  return errors;
}

export type RazorpaySaveInput = { mode?: RazorpayMode; keyId?: string; keySecret?: string; webhookSecret?: string };

/** Only what is to change: with stored credentials, the mode goes along with a new key id alone. */
export function razorpaySaveInput({ mode, keyId, keySecret, webhookSecret }: RazorpayCredentialDraft, configured: boolean): RazorpaySaveInput {
  const id = keyId.trim();
  // Spreading false or an empty text adds no key, so what stays unchanged is absent from the body,
  // not sent as blank. Keep the order of the keys: the fingerprint is taken from the JSON text,
  // and another order gives another fingerprint.
  return {
    ...((id || !configured) && { mode }),
    ...(id && { keyId: id }),
    ...(keySecret && { keySecret }),
    ...(webhookSecret && { webhookSecret }),
  };
}

/** Tells whether the fields still stand as they were sent. */
export function credentialFingerprint(draft: RazorpayCredentialDraft, configured: boolean): string {
  // Taken from the body, not the draft, so blanks around the key id make no difference. Nor does
  // switching the mode with stored credentials and no new key id, as neither would be sent.
  const body = razorpaySaveInput(draft, configured);
  // Strips leading noughts but leaves at least one digit: "0a24b31d" becomes "a24b31d", and eight
  // noughts become "0".
  return `${body.mode ?? "unchanged"}:${fnv1aHex(JSON.stringify(body)).replace(/^0+(?=.)/, "")}`;
}

/**
 * `configured` is the state before the save: true means that something was replaced, and the
 * webhook path then plays no part in the message.
 */
export function razorpaySavedCopy(configured: boolean, webhookPath: string | null): string {
  if (configured) return "Credentials replaced.";
  return webhookPath
    ? "Credentials saved, encrypted. Receipt recording is off. Paste the webhook URL below into Razorpay now."
    : 'Credentials saved, encrypted. Receipt recording is off. No webhook URL was issued this time; use "Rotate webhook URL" to get one.';
}

/**
 * Kinds without a case of their own share the last text, so a kind added to `FailureKind` still
 * compiles and gets the general message.
 */
export function razorpayFailureMessage(kind: FailureKind): string {
  switch (kind) {
    case "conflict":
      return "These credentials are already used by another gym or account. Check the key id and webhook secret.";
    case "invalid":
      return "The credentials were not accepted. Check the key id, mode and secrets.";
    case "forbidden":
    case "unauthorized":
      return "Only the gym owner can manage online payments.";
    case "not-found":
      return "No Razorpay configuration exists for this gym.";
    default:
      return "Online payment settings could not be changed. Try again.";
  }
}

/** The address under which the server hears from the payment service. */
export function razorpayWebhookUrl(origin: string, path: string): string {
  // Nothing is put between the two, so `path` has to bring its own leading slash and `origin` must
  // not end in one.
  return `${origin}/api/v1${path}`;
}

export const razorpayEventsEmptyCopy = "No Razorpay events have been received for this gym yet.";
export const razorpayEventsErrorCopy = "The received events could not be loaded. Try again.";

/** The payment service keeps its books in this zone, wherever the gym is. */
const EVENT_ZONE = "Asia/Kolkata";

type ReceivedEvent = { id: string; eventType: string; receivedAt: string };

/** Newest first; a time that cannot be read counts as the oldest. */
export function razorpayEventRows(events: readonly ReceivedEvent[]) {
  const timeOf = ({ receivedAt }: ReceivedEvent) => {
    const time = Date.parse(receivedAt);
    return Number.isNaN(time) ? Number.NEGATIVE_INFINITY : time;
  };
  // The times are parsed once per event, and the new array can be sorted in place without touching
  // the caller's read-only list.
  const rows = events.map((event) => ({ event, time: timeOf(event) }));
  // Equal times are settled first because minus infinity less itself is NaN, not 0. With 0 the
  // sort, being stable, leaves two unreadable times in their given order.
  rows.sort((a, b) => (a.time === b.time ? 0 : b.time - a.time));
  return rows.map(({ event: { id, eventType, receivedAt }, time }) => ({
    key: id,
    eventType,
    receivedLabel: Number.isFinite(time) ? formatDateTime(receivedAt, EVENT_ZONE) : receivedAt,
    receivedAt,
  }));
}
