/*
 * Drives `useMemberPass` against a mocked server: what staff are told when issuing is refused, or
 * when its answer is lost or late, and how a revocation is written into the open record. The tests
 * press `change`, and those about issuing then rerender with newer passes, as a refresh would
 * bring them. The confirm dialog is mocked to agree, so a revocation goes straight on to the
 * server mock.
 */
import { act, renderHook } from "@testing-library/react-native";
import type { MemberPassPage, MemberRecord } from "@/features/members/record/member-record";
import { OpenRecord } from "@/features/members/record/open-record";
import { useMemberPass } from "./use-member-pass";

/**
 * Jest lifts `jest.mock` above the imports and lets a factory refer to an outer variable if its
 * name starts with `mock`. It is read when `gymApi` is called, and by then it is set.
 */
const mockServer = { issue: jest.fn(), revoke: jest.fn() };
jest.mock("@/platform/page/confirm-dialog", () => ({ confirmDialog: async () => true }));
jest.mock("@/api/gym-api", () => ({ gymApi: () => ({ memberPasses: mockServer }) }));

/**
 * The staff member here is assignment "a": `issuedBy("a")` is their own pass,
 * `issuedBy("colleague")` is somebody else's.
 */
const facts = { businessId: "gym", memberId: "m", assignmentId: "a", onIssued: jest.fn() };
/**
 * With no active pass and no events, `change` issues without asking, and the expected event id is
 * null.
 */
const none: MemberPassPage = { active: null, events: [], nextCursor: null, serverNow: "" };
const issuedBy = (actorAssignmentId: string): MemberPassPage => ({
  ...none,
  active: { passId: "p" },
  events: [{ id: "e", action: "issue", actorAssignmentId }] as MemberPassPage["events"],
});

const UNCLEAR = "The pass may have been issued. Refresh and try again.";

// The hook counts issue events made under its own assignment. That count stays 0 with no pass and
// with a colleague's, and becomes 1 in the last case alone, where staff are told that the pass
// exists.
test.each([
  { outcome: "a refusal", error: { status: 409, code: "CONFLICT" }, passes: none, told: "The pass was not issued. Refresh and try again." },
  { outcome: "a lost answer", error: new TypeError("Network request failed"), passes: none, told: UNCLEAR },
  { outcome: "a lost answer and a colleague's pass", error: new TypeError("Network request failed"), passes: issuedBy("colleague"), told: UNCLEAR },
  {
    outcome: "a lost answer, once their own pass is there",
    error: new TypeError("Network request failed"),
    passes: issuedBy("a"),
    told: "The pass was issued, but its token did not arrive. Revoke it, then issue a new one.",
  },
])("after $outcome staff are told what is known of the pass", async ({ error, passes, told }) => {
  mockServer.issue.mockRejectedValueOnce(error);
  const { result, rerender } = await renderHook((shown: MemberPassPage) => useMemberPass({ ...facts, passes: shown }), { initialProps: none });
  await act(async () => result.current.change());
  await rerender(passes);
  expect(result.current.status?.message).toBe(told);
});

// `since` holds events newer than the issue, and the newest stands first. With one of them the
// issue "e" is at index 1, so its pass counts as over and the token is held back; with none it is
// at index 0 and the token is shown.
test.each([
  { when: "while the pass is there", since: [], shown: true },
  { when: "after the pass was revoked for the lack of it", since: [{ id: "revoked", action: "revoke" }], shown: false },
])("a token that comes late, $when, is shown: $shown; then nothing says any more that it did not arrive", async ({ since, shown }) => {
  jest.useFakeTimers();
  // True says that somebody is there to see the token; without it the hook would keep its message.
  const onIssued = jest.fn(() => true);
  const { promise, resolve } = Promise.withResolvers();
  mockServer.issue.mockReturnValueOnce(promise);
  const { result, rerender } = await renderHook((passes: MemberPassPage) => useMemberPass({ ...facts, onIssued, passes }), { initialProps: none });
  await act(async () => result.current.change());
  // The answer is held back for forty seconds of fake time, and arrives only after the passes
  // already show the issue.
  await act(() => jest.advanceTimersByTimeAsync(40_000));
  const issued = issuedBy("a");
  await rerender({ ...issued, events: [...since, ...issued.events] as MemberPassPage["events"] });
  expect(result.current.status?.message).toMatch(/its token did not arrive/);
  await act(async () => resolve({ token: "token", event: { id: "e" } }));
  // Both go together: a token that is shown clears the message, and one that is held back leaves
  // it standing.
  expect([onIssued.mock.calls.length > 0, result.current.status === null]).toEqual([shown, shown]);
  jest.useRealTimers();
});

test("a revoked pass is noted once, also in a record that was read again before the answer came", async () => {
  const event = { id: "revoked", action: "revoke" };
  mockServer.revoke.mockResolvedValueOnce({ event });
  // Just keeps the change it is given, so that the test can apply it to records of its own
  // choosing.
  const amend = jest.fn<void, [(record: MemberRecord) => MemberRecord]>();
  const { result } = await renderHook(() => useMemberPass({ ...facts, passes: issuedBy("a") }), {
    wrapper: ({ children }) => <OpenRecord value={{ memberName: "Asha Rao", amend }}>{children}</OpenRecord>,
  });
  await act(async () => result.current.change());
  const [change] = amend.mock.calls[0]!;
  const revoked = change({ passes: issuedBy("a") } as MemberRecord);
  expect(revoked.passes).toMatchObject({ active: null, events: [event, { id: "e" }] });
  // Applied to its own result, the change finds the event by its id and leaves the record as it
  // is. Otherwise the revocation would be listed twice.
  expect(change(revoked)).toEqual(revoked);
});
