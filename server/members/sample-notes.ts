/*
 * Gives some of the sample gym's active members a note, written through the memberNotes calls as a
 * staff member on a past day. Changes to a note are made as the same author on a later day.
 */
import type { SampleGymSeed } from "@/server/calls/gym-seed";
import { daysAgo } from "@/server/calls/sample-times";
import { members } from "@/server/records/members/member";

const NOTES = [
  "Prefers the early slot; asks for a locker near the door.",
  "Knee operation last year. No jumping in the group class.",
  "Pays at the end of the month, as agreed with Meera.",
  "Lost the locker key once; a deposit was taken.",
  "Trains for a half marathon in December.",
  "Brings a guest on Saturdays. The guest signs in at the desk.",
];

/** Every few members have a note; the first three show a changed one, a retracted one and one that the member sees. */
export function seedSampleNotes({ as, records, random, now, staff }: SampleGymSeed): void {
  const list = records.where(members, { status: "active" });
  // The first three always pass, so their positions here are still 0, 1 and 2, which the cases
  // below rely on.
  const noted = list.slice(0, 300).filter((_, index) => index < 3 || random.chance(0.15));
  for (const [index, { id: memberId, homeBranchId }] of noted.entries()) {
    const author = index < 3 ? staff.admin : random.pick([staff.admin, staff.reception]);
    // At least 3 days back, so a change made 2 days later is still in the past.
    const days = random.between(3, 90);
    const notes = (later = 0) => as(author, daysAgo(now, days - later)).memberNotes;
    const body = random.pick(NOTES);
    const note = notes().create({ memberId, body, branchId: random.chance(0.3) ? homeBranchId : null, memberVisible: index === 2 });
    // Names the revision just created as the one that the change builds on.
    const change = { memberId, noteId: note.id, expectedRevisionId: note.currentRevision.id };
    if (index === 0) notes(2).revise({ ...change, body: `${body} Asked again at the desk: still so.` });
    if (index === 1) notes(1).retract(change);
  }
}
