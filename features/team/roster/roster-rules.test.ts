/*
 * Pins down the roster figures and the initials, including odd spacing, a single word, a digit and
 * a blank name.
 */
import { assignmentOf } from "@/features/team/model/assignment.fixture";
import { rosterCounts, rosterInitials } from "./roster-rules";

test("the figures count people at work, and those without powers among the active alone", () => {
  const people = ["owner", "admin", "reception", "reception", "trainer"].map((role) => assignmentOf({ role }));
  // Owner and admin make 2 leaders, the two receptionists make 2 for attendance, and the trainer
  // appears only among the 5 active. The ended person is in no figure but the last.
  expect(rosterCounts([...people, assignmentOf({ status: "ended" })])).toEqual({ active: 5, leaders: 2, attendance: 2, ended: 1 });
});

test.each([
  { displayName: "  anna  maria\tsmith ", initials: "AS" },
  { displayName: "Cher", initials: "C" },
  { displayName: "Desk 2", initials: "D2" },
  { displayName: "   ", initials: "?" },
])("“$displayName” has the initials $initials", ({ displayName, initials }) => expect(rosterInitials(displayName)).toBe(initials));
