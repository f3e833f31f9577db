/*
 * Answers with the gym's name, city, time zone and currency, and lets the owner change the name
 * and the zone. Both changes write a copy of the gym record and then announce it on the feed under
 * the gym's id.
 */
import { isKnownTimeZone } from "@/contracts/fields/zone-clock";
import { type GymCall, isOwner } from "@/server/calls/call";
import { family } from "@/server/calls/family";
import { gyms } from "@/server/records/gyms";
import { staffName } from "@/server/records/team/staff-names";
import { refuse } from "@/server/store/refusal";

export const businessProfileFamily = family("businessProfile", {
  get: { run: businessProfile },

  updateTimezone: {
    allow: isOwner,
    key: { field: "requestKey" },
    run: ({ records, gym, assignment, now, feed }, { timezone }) => {
      // Some phones cannot reckon with a zone that is written as an offset ("+05:30").
      if (/^[+-]/.test(timezone) || !isKnownTimeZone(timezone)) refuse(400, "this time zone is not known");
      // Choosing the zone that is already set succeeds, but writes nothing, announces nothing and
      // leaves the note of the last change as it was.
      if (timezone !== gym.timezone) {
        // The old zone is read from the gym before the record is replaced. Just the latest change
        // is kept, as the next one overwrites it.
        const change = { oldTimezone: gym.timezone, newTimezone: timezone, changedAt: now, changedByDisplayName: staffName(records, assignment) };
        records.put(gyms, { ...gym, timezone, timezoneLastChanged: change });
        feed.changed("businessProfile", gym.id);
      }
      return { timezone, replayed: false };
    },
  },

  updateName: {
    allow: isOwner,
    key: { field: "requestKey" },
    run: ({ records, gym, feed }, { name }) => {
      records.put(gyms, { ...gym, name });
      feed.changed("businessProfile", gym.id);
      return { name, replayed: false };
    },
  },
});

export function businessProfile({ gym, assignment }: Pick<GymCall, "gym" | "assignment">) {
  const { name, city, timezone, currency, timezoneLastChanged } = gym;
  // This asks the same question as the rule on updateTimezone, so the two have to change together.
  return { name, city, timezone, currency, canEditTimezone: isOwner({ assignment }), timezoneLastChanged };
}
