/*
 * Holds the rules and wording of announcements, apart from React and network calls, for the form,
 * the list and the tests to share. A draft keeps what was typed; audienceFromDraft and
 * scheduledInstant turn it into values or null, validateDraft turns what is lacking into
 * sentences, and toSendInput yields a request once no error is left. draftFingerprint and
 * countSent decide what counts as the same announcement, for retries and for looking it up in the
 * list. The remaining functions word failures, counts and statuses. Where the current time matters
 * it is passed in, not read here.
 */
import type { InferInput, InferOutput } from "valibot";
import { type FailureKind, readFailure } from "@/api/read-failure";
import { ANNOUNCEMENT_BODY_MAX, ANNOUNCEMENT_EXPIRING_DAYS_MAX, ANNOUNCEMENT_TITLE_MAX } from "@/contracts/messages/announcement-limits";
import type { announcementSchema, announcementSendInput, announcementSendOutput } from "@/contracts/messages/announcements";
import { hasValues } from "@/data/saves/has-values";
import { ambiguousSendCopy, classifyWriteFailure } from "@/data/saves/write-attempts";

/**
 * Taken from the contract schemas, so a change of the contract shows up here as a type error.
 */
export type Announcement = InferOutput<typeof announcementSchema>;
type AnnouncementAudience = Announcement["audience"];
type AnnouncementSendInput = InferInput<typeof announcementSendInput>;
type DeliveryCounts = Announcement["delivery"]["push"];

/** What the compose form holds, as typed. Choices that belong to another audience stay in it and are ignored. */
export type AnnouncementDraft = {
  /**
   * Blanks around it stay while typing; they are trimmed where the draft is judged, compared or
   * sent.
   */
  title: string;
  body: string;
  important: boolean;
  audienceKind: AnnouncementAudience["kind"];
  branchId: string;
  planId: string;
  /**
   * Text, so that an empty or half-typed number can stand in the field; parseDays decides whether
   * it counts.
   */
  days: string;
  when: "now" | "later";
  /** YYYY-MM-DDTHH:MM by the phone's clock, not the gym's. */
  scheduledLocal: string;
};

/**
 * The audience and the time are valid from the start, so a new form lacks its two texts only.
 */
export const emptyDraft: AnnouncementDraft = {
  title: "",
  body: "",
  important: false,
  audienceKind: "gym",
  branchId: "",
  planId: "",
  days: "7",
  when: "now",
  scheduledLocal: "",
};

/**
 * The form offers the audiences in this order.
 */
export const audienceKinds: readonly { kind: AnnouncementAudience["kind"]; label: string }[] = [
  { kind: "gym", label: "Everyone in the gym" },
  { kind: "branch", label: "One branch" },
  { kind: "plan", label: "Members on a plan" },
  { kind: "expiring", label: "Memberships ending soon" },
];

export const statusLabels: Record<Announcement["status"], string> = { scheduled: "Scheduled", sent: "Sent", cancelled: "Cancelled" };

/** Null until the choice of the audience is complete. */
export function audienceFromDraft({ audienceKind, branchId, planId, days }: AnnouncementDraft): AnnouncementAudience | null {
  // Each case reads the field of its own kind only, so a plan chosen earlier cannot slip into an
  // announcement for a branch. With every kind returning, no default is needed, and a new kind in
  // the contract makes the compiler complain.
  switch (audienceKind) {
    case "gym":
      return { kind: "gym" };
    case "branch":
      return branchId ? { kind: "branch", branchId } : null;
    case "plan":
      return planId ? { kind: "plan", planId } : null;
    case "expiring": {
      const ahead = parseDays(days);
      return ahead === null ? null : { kind: "expiring", days: ahead };
    }
  }
}

export function parseDays(text: string): number | null {
  // Digits only, which keeps out "7.5", "-3", "1e1" and an empty field. Three digits are let
  // through so that "090" still reads as 90; the range is checked below.
  if (!/^\d{1,3}$/.test(text.trim())) return null;
  // Number ignores outer blanks as well, so the untrimmed text gives the same result.
  const days = Number(text);
  return days >= 1 && days <= ANNOUNCEMENT_EXPIRING_DAYS_MAX ? days : null;
}

/** The instant of a local time. Made of its numbers, since engines read a text such as the 30th of February differently. */
export function scheduledInstant(text: string): string | null {
  // The pattern checks the shape, not the calendar: 2031-02-30T10:00 passes here and is caught by
  // the comparison below.
  const written = /^(\d{4})-(\d{2})-(\d{2})T(\d{2}):(\d{2})$/.exec(text);
  if (!written) return null;
  const [year, month, day, hour, minute] = written.slice(1).map(Number) as [number, number, number, number, number];
  // Months count from 0 in Date. Numbers out of range do not fail but roll over: the 30th of
  // February 2031 becomes the 2nd of March.
  const date = new Date(year, month - 1, day, hour, minute);
  const read = [date.getFullYear(), date.getMonth() + 1, date.getDate(), date.getHours(), date.getMinutes()];
  // The parts are read back and must equal what was written. That refuses rolled-over dates, hour
  // 24, and a local time that is skipped when the clocks go forward. What passes is returned in
  // UTC.
  return read.join() === [year, month, day, hour, minute].join() ? date.toISOString() : null;
}

type AnnouncementErrors = Partial<Record<"title" | "body" | "audience" | "schedule", string>>;

const SOONEST_MS = 60_000;
/**
 * Counted in elapsed milliseconds, not in calendar days, so a clock change in between moves the
 * latest local time.
 */
const LATEST_MS = 90 * 86_400_000;

/**
 * Gym has no sentence because that audience is complete without a further choice. The 90 is
 * written out here, so it has to change together with the limit that parseDays uses.
 */
const INCOMPLETE_AUDIENCE: Record<AnnouncementAudience["kind"], string | undefined> = {
  gym: undefined,
  branch: "Choose a branch.",
  plan: "Choose a plan.",
  expiring: "Enter a number of days from 1 to 90.",
};

/** Nothing in it means that the draft may be sent. */
export function validateDraft(draft: AnnouncementDraft, nowMs: number): AnnouncementErrors {
  const errors: AnnouncementErrors = {};
  // Length counts UTF-16 units after trimming, so most emoji take up two of the 120.
  const title = draft.title.trim().length;
  if (title === 0) errors.title = "Enter a title.";
  if (title > ANNOUNCEMENT_TITLE_MAX) errors.title = "Keep the title within 120 characters.";
  const body = draft.body.trim().length;
  if (body === 0) errors.body = "Enter the message.";
  if (body > ANNOUNCEMENT_BODY_MAX) errors.body = "Keep the message within 2000 characters.";
  // The key is set only when something is lacking: hasErrors counts keys, so even an undefined
  // value would block the sending.
  if (!audienceFromDraft(draft)) errors.audience = INCOMPLETE_AUDIENCE[draft.audienceKind];
  // A time left over from an earlier choice of "later" is not judged once the announcement goes
  // out at once.
  const schedule = draft.when === "later" ? scheduleError(draft.scheduledLocal, nowMs) : null;
  if (schedule) errors.schedule = schedule;
  return errors;
}

function scheduleError(scheduledLocal: string, nowMs: number): string | null {
  const instant = scheduledInstant(scheduledLocal);
  if (!instant) return "Choose a date and time.";
  const aheadMs = Date.parse(instant) - nowMs;
  // Exactly 60 seconds ahead is still refused; exactly 90 days ahead is still accepted by the line
  // below.
  if (aheadMs <= SOONEST_MS) return "Choose a time in the future.";
  return aheadMs > LATEST_MS ? "Announcements can be scheduled up to 90 days ahead." : null;
}

export function hasErrors(errors: AnnouncementErrors): boolean {
  return Object.keys(errors).length > 0;
}

/** Null while the draft has errors. */
export function toSendInput(draft: AnnouncementDraft, requestKey: string, nowMs: number): AnnouncementSendInput | null {
  const audience = audienceFromDraft(draft);
  // validateDraft reports a missing audience too; the check by itself tells the compiler that
  // audience is not null further down.
  if (!audience || hasErrors(validateDraft(draft, nowMs))) return null;
  // Trimmed the same way as in draftFingerprint. The two have to agree, or drafts that send the
  // same thing would get different keys.
  return { title: draft.title.trim(), body: draft.body.trim(), important: draft.important, audience, scheduledAt: scheduledAt(draft), requestKey };
}

/** Names what would be sent: a draft that would send something else is another announcement, with a key of its own. */
export function draftFingerprint(draft: AnnouncementDraft): string {
  const { title, body, important } = draft;
  // The keys are written in a fixed order, so equal content gives an equal string. The audience
  // and the time go in as parsed values: "07" and "7" days match, and an unused branch leaves no
  // trace.
  return JSON.stringify({ title: title.trim(), body: body.trim(), important, audience: audienceFromDraft(draft), scheduledAt: scheduledAt(draft) });
}

const scheduledAt = ({ when, scheduledLocal }: AnnouncementDraft) => (when === "later" ? scheduledInstant(scheduledLocal) : null);

/**
 * Shared by the recipient count, the send and the cancel. A kind that is absent here falls back to
 * the sentence of the caller.
 */
const REFUSALS: Partial<Record<FailureKind, string>> = {
  unauthorized: "Your session has ended. Sign in again.",
  forbidden: "You are not allowed to do that. Only the owner, admins and staff the owner allowed can send announcements.",
  invalid: "The announcement was not accepted. Check the details and try again.",
  "not-found": "That announcement no longer exists.",
  conflict: "That request was already used. Reload and try again.",
};

export const announcementCancelFailureCopy = "May have been cancelled — check the list before retrying.";

export function announcementPreviewFailureCopy(error: unknown): string {
  return refusalCopy(error, "The recipient count could not be checked. Connect to the internet and try again.");
}

export function sendFailureCopy(error: unknown): string {
  // The ambiguous case comes first, since a refusal sentence would claim that nothing was sent
  // when that is not known.
  return classifyWriteFailure(error) === "ambiguous" ? ambiguousSendCopy : refusalCopy(error, "The announcement could not be sent. Try again.");
}

export function cancelFailureCopy(error: unknown): string {
  if (classifyWriteFailure(error) === "ambiguous") return announcementCancelFailureCopy;
  // It carries no request key: a colleague was quicker, or its time had come.
  if (readFailure(error).kind === "conflict") return "That announcement was already sent or cancelled.";
  return refusalCopy(error, "The announcement could not be cancelled. Try again.");
}

function refusalCopy(error: unknown, otherwise: string): string {
  // Refusals with a sentence of their own win over the general one, so an ended session is named
  // as such whatever was attempted.
  return REFUSALS[readFailure(error).kind] ?? otherwise;
}

/** How many announcements of the list are what was sent. One that was cancelled meanwhile is no success. */
export function countSent(list: readonly Announcement[], sent: AnnouncementSendInput): number {
  // This scheduledAt is the value that was sent; inside this function it hides the helper of the
  // same name.
  const { title, body, important, audience, scheduledAt } = sent;
  // Times are compared as instants, so two spellings of the same moment match. For an announcement
  // sent at once there is no time to compare, and its text, importance and audience decide alone.
  return list.filter(
    (one) =>
      one.status !== "cancelled" &&
      hasValues(one, { title, body, important }) &&
      hasValues(one.audience, audience) &&
      (!scheduledAt || Date.parse(one.scheduledAt) === Date.parse(scheduledAt)),
  ).length;
}

export function sentCopy({ status, recipientCount }: Pick<InferOutput<typeof announcementSendOutput>, "status" | "recipientCount">): string {
  // Any status but "scheduled" reads as sent, so a cancelled answer must be sorted out before;
  // useCompose throws on it.
  const done = status === "scheduled" ? "Announcement scheduled" : "Announcement sent";
  // A scheduled announcement with 12 recipients reads "Announcement scheduled for 12 members.", a
  // sent one "Announcement sent to 12 members."
  return recipientCount === null ? `${done}.` : `${done}${status === "scheduled" ? " for " : " to "}${recipientsLabel(recipientCount)}.`;
}

export function recipientsLabel(count: number | null): string {
  // Null means not yet known and must not be shown as 0, which would say that nobody is reached.
  if (count === null) return "Recipients are chosen when it is sent";
  return count === 1 ? "1 member" : `${count} members`;
}

export function previewLabel(count: number): string {
  return count === 0 ? "No members match this audience." : `This reaches ${recipientsLabel(count)}.`;
}

export function readReceiptLabel(read: number, recipients: number | null): string {
  if (recipients === null) return `${read} read so far; recipients are resolved when sent.`;
  // With 3 of 12 this reads "3 of 12 read it."; an audience of nobody gets a sentence instead of
  // "0 of 0".
  return recipients === 0 ? "No recipients were in this audience." : `${read} of ${recipients} read it.`;
}

/** "Push: 12 sent, 3 waiting, 1 failed" */
export function channelSummary(channel: string, { sent, pending, skipped, failed }: DeliveryCounts): string {
  // Sent is kept out of this filter and put in front below, so it shows even when it is 0.
  const others = [
    { count: pending, word: "waiting" },
    { count: skipped, word: "skipped" },
    { count: failed, word: "failed" },
  ].filter(({ count }) => count > 0);
  return `${channel}: ${[{ count: sent, word: "sent" }, ...others].map(({ count, word }) => `${count} ${word}`).join(", ")}`;
}

export function audienceLabel({ audienceLabel }: Pick<Announcement, "audienceLabel">): string {
  // The parameter has the name of the function and hides it here; a missing label falls back to
  // the general sentence.
  return audienceLabel || "Audience chosen by the server";
}
