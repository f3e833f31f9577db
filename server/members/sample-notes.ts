import type { SampleGymSeed } from "@/server/calls/gym-seed";
import { daysAgo } from "@/server/calls/sample-times";
import { memberNotes, noteRevisions } from "@/server/records/members/member-notes";
import { members } from "@/server/records/members/members";

const NOTES = [
  "Prefers the early slot; asks for a locker near the door.",
  "Knee operation last year. No jumping in the group class.",
  "Pays at the end of the month, as agreed with Meera.",
  "Lost the locker key once; a deposit was taken.",
  "Trains for a half marathon in December.",
  "Brings a guest on Saturdays. The guest signs in at the desk.",
];

/** Every few members have a note; the first three show a changed one, a retracted one and one that the member sees. */
export function seedSampleNotes({ records, random, now, staff }: SampleGymSeed): void {
  const list = records.all(members).filter(({ status }) => status === "active");
  const noted = list.slice(0, 300).filter((_, index) => index < 2 || random.chance(0.15));
  for (const [index, { id: memberId, homeBranchId }] of noted.entries()) {
    const author = random.pick([staff.admin, staff.reception]).id;
    const days = random.between(3, 90);
    const branchId = random.chance(0.3) ? homeBranchId : null;
    const note = records.put(memberNotes, { id: random.id(), memberId, branchId, createdByAssignmentId: author, createdAt: daysAgo(now, days) });
    const revise = (body: string | null, daysLater = 0, retracted = false) =>
      records.put(noteRevisions, {
        id: random.id(),
        noteId: note.id,
        body,
        retracted,
        memberVisible: index === 2,
        revisedByAssignmentId: author,
        createdAt: daysAgo(now, days - daysLater),
      });
    const body = random.pick(NOTES);
    revise(body);
    if (index === 0) revise(`${body} Asked again at the desk: still so.`, 2);
    if (index === 1) revise(null, 1, true);
  }
}
