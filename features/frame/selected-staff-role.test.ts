/*
 * Checks that the role read for a gym is remembered between calls. The account read is mocked;
 * each test sets its next answer, then compares roles or counts the calls. Resetting the staff
 * routes is what drops the remembered answer.
 */
import { resetStaffLiveRoutes } from "@/api/session-epoch";
import { readAccount } from "@/auth/read-account";
import { readStaffRole } from "./selected-staff-role";

jest.mock("@/auth/read-account", () => ({ readAccount: jest.fn() }));

const asked = jest.mocked(readAccount);
const answerWith = (role: string) =>
  asked.mockResolvedValue({
    ok: true,
    data: { account: { id: "a", email: "a@b.c", displayName: null }, memberships: [{ business_id: "north", business_name: "North", role, starts_at: null }] },
  });

test("screens share one read of the role until the session changes", async () => {
  answerWith("admin");
  expect(await Promise.all([readStaffRole("north"), readStaffRole("north")])).toEqual(["admin", "admin"]);
  answerWith("reception");
  expect([await readStaffRole("north"), asked.mock.calls.length]).toEqual(["admin", 1]);
  resetStaffLiveRoutes();
  expect([await readStaffRole("north"), asked.mock.calls.length]).toEqual(["reception", 2]);
});

test("a failed read counts as no role, and another gym has none", async () => {
  resetStaffLiveRoutes();
  asked.mockResolvedValue({ ok: false, kind: "unavailable" });
  expect(await readStaffRole("north")).toBeNull();
  answerWith("owner");
  // The failed read is remembered like an answer: "owner" is ready to be read, yet north still
  // gives null.
  expect([await readStaffRole("north"), await readStaffRole("south")]).toEqual([null, null]);
});
