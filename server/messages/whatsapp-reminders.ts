/*
 * Answers the calls about WhatsApp reminders: the gym's settings, the consent of a member and the
 * list of reminders. Settings are a single record, and a consent is kept per member with the phone
 * that it was recorded for. Listing compares queued reminders with the records as they are now and
 * shows outdated ones as skipped, without changing what is stored.
 */
import { isDeskStaff, isOwnerOrAdmin } from "@/server/calls/call";
import { family } from "@/server/calls/family";
import { type Member, members } from "@/server/records/members/member";
import { membershipPeriods } from "@/server/records/members/membership-period";
import { latestEnding } from "@/server/records/members/membership-summary";
import { isReachable, type MessageConsent, messageConsents, type Reminder, reminderSettings, reminders } from "@/server/records/messages/reminders";
import { duesToAskFor } from "@/server/records/payments/dues";
import type { Records } from "@/server/store/records";

export const whatsappRemindersFamily = family("whatsappReminders", {
  getSettings: {
    // Reading has no rule of its own here; canManage tells the caller beforehand whether
    // updateSettings would let them in, by the same check.
    run: (call) => {
      const { enabled, renewalDaysBefore, paymentReminders, updatedAt } = settingsIn(call.records);
      return { enabled, renewalDaysBefore, paymentReminders, updatedAt, canManage: isOwnerOrAdmin(call) };
    },
  },

  updateSettings: {
    allow: isOwnerOrAdmin,
    run: ({ records, now }, settings) => {
      const { id: _, ...kept } = records.put(reminderSettings, { id: "current", ...settings, updatedAt: now });
      return kept;
    },
  },

  getConsent: {
    run: ({ records }, { memberId }) => {
      // An unknown member is refused, while a known one without a consent record still gets an
      // answer.
      const member = records.need(members, memberId, "member not found");
      return consentAnswer(member, records.get(messageConsents, memberId));
    },
  },

  setConsent: {
    allow: isOwnerOrAdmin,
    // The earlier opt-out has to be cleared as well, since optedIn is judged by it alone.
    run: ({ records, now }, { memberId }) => recordConsent(records, memberId, { optedInAt: now, optedOutAt: null }),
  },

  clearConsent: {
    allow: isDeskStaff,
    // The time of the opt-in is kept beside the opt-out.
    run: ({ records, now }, { memberId }) => recordConsent(records, memberId, { optedOutAt: now }),
  },

  listReminders: {
    run: ({ records }, { limit, cursor }) => {
      // Relies on the records coming oldest first; the times themselves are not compared.
      const newestFirst = records.all(reminders).toReversed();
      // The cursor is the id of the last reminder shown, so the page starts one after it. An id
      // that isn't found gives -1 + 1 = 0, the first page again.
      const start = cursor === undefined ? 0 : newestFirst.findIndex(({ id }) => id === cursor) + 1;
      const page = newestFirst.slice(start, start + limit);
      // With 7 reminders and a limit of 3, the page from 3 has more after it (7 > 6), the one from
      // 6 has not (7 > 9 is false).
      const hasMore = newestFirst.length > start + limit;
      return {
        reminders: page.map((reminder) => ({
          ...reminder,
          status: reminder.status === "queued" && !isStillDue(records, reminder) ? "skipped" : reminder.status,
          memberName: records.get(members, reminder.memberId)?.displayName ?? "Unknown member",
        })),
        nextCursor: hasMore ? (page.at(-1)?.id ?? null) : null,
      };
    },
  },
});

/** Nobody is reminded who can't be reached any more, or has paid or renewed since, nor of what the gym no longer reminds of. */
function isStillDue(records: Records, { memberId, kind, createdAt }: Reminder): boolean {
  const { enabled, paymentReminders } = settingsIn(records);
  // The two switches work apart: enabled stands for renewals and doesn't turn off payment
  // reminders.
  const isSwitchedOn = kind === "payment_due" ? paymentReminders : enabled;
  if (!isSwitchedOn || !isReachable(records, memberId)) return false;
  if (kind === "payment_due") return duesToAskFor(records, memberId).length > 0;
  const periods = records.where(membershipPeriods, { memberId });
  const known = periods.filter((period) => period.createdAt <= createdAt);
  // A renewal shows as a later last day than was known when the reminder was made. If that was the
  // 13th of May and a period up to the 13th of June was added since, the reminder is no longer
  // due; an added period that ends no later changes nothing.
  return latestEnding(periods)?.lastValidDate === latestEnding(known)?.lastValidDate;
}

function settingsIn(records: Records) {
  // Until settings are saved, both kinds are off, and updatedAt null tells that nobody has saved
  // them.
  return records.get(reminderSettings, "current") ?? { enabled: false, renewalDaysBefore: 3, paymentReminders: false, updatedAt: null };
}

function recordConsent(records: Records, memberId: string, change: Partial<MessageConsent>) {
  const member = records.need(members, memberId, "member not found");
  const earlier = records.get(messageConsents, memberId) ?? { optedInAt: null, optedOutAt: null };
  // The change comes after the earlier record, so fields that it doesn't name survive. The phone
  // is taken anew at each change, which ends an earlier "phone_changed".
  return consentAnswer(member, records.put(messageConsents, { ...earlier, ...change, id: memberId, phone: member.phone }));
}

function consentAnswer({ id, phone }: Member, consent: MessageConsent | undefined) {
  const phoneChanged = consent !== undefined && consent.phone !== phone;
  // A missing phone goes before a changed one, since a removed phone would match both.
  const reconsentReason = phone === null ? ("no_phone" as const) : phoneChanged ? ("phone_changed" as const) : null;
  // Without a consent record the member counts as opted in, with optedInAt null; an opt-out is
  // what turns it off. A changed phone leaves optedIn as it is and shows in needsReconsent.
  return {
    memberId: id,
    optedIn: (consent?.optedOutAt ?? null) === null,
    optedInAt: consent?.optedInAt ?? null,
    optedOutAt: consent?.optedOutAt ?? null,
    needsReconsent: reconsentReason !== null,
    reconsentReason,
  };
}
