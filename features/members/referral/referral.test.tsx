/*
 * Tests the referral feature at three levels: the wording rules as plain functions, the save hook
 * with a rejected request, and the search component on a fake clock. The API is replaced by two
 * mock functions, so each test decides what the server answers. The hook test plays the record
 * being read again by rerendering with new facts.
 */
import { act, fireEvent, render, renderHook, screen } from "@testing-library/react-native";
import type { MemberReferral } from "./read-referral";
import { ReferralMemberSearch } from "./referral-member-search";
import { mapReferralFailure, type ReferralPick, referralDisplayName } from "./referral-rules";
import { useMemberReferral } from "./use-member-referral";

/**
 * Jest lifts `jest.mock` above the imports and lets its factory refer to outer variables only if
 * their names begin with "mock". `gymApi` is a function here, so both are read when it is called,
 * after they have been set.
 */
const mockSearch = jest.fn();
const mockSet = jest.fn();
jest.mock("@/api/gym-api", () => ({
  gymApi: () => ({ members: { search: mockSearch, setReferral: mockSet } }),
}));

// The errors come in different shapes on purpose, such as `status`, `statusCode` and `code`: each
// must reach its sentence whichever field carries the cause.
test.each([
  [new TypeError("Failed to fetch"), "Referral changes need a connection. Connect and try again."],
  [{ status: 403 }, "Your current role cannot change referrals in this gym."],
  [{ statusCode: 404 }, "That member was not found in your gym."],
  [{ code: "BAD_REQUEST" }, "Tovrek did not accept this referral. Choose another member."],
  [{ status: 503 }, "The referral could not be saved. Try again."],
])("a change that failed with %j says: %s", (error, message) => expect(mapReferralFailure(error).message).toBe(message));

test("a member's own name comes before a typed one", () => {
  expect(referralDisplayName({ referrerMemberName: "Asha", referrerName: "a friend" })).toBe("Asha");
  expect(referralDisplayName({ referrerMemberName: null, referrerName: "a friend" })).toBe("a friend");
});

/**
 * An empty referral that each case fills in one field at a time. A record with no
 * `referrerMemberId` can still be a referral, so clearing must not be judged by that id alone.
 */
const NOBODY = { referrerMemberId: null, referrerName: null, groupLabel: null, note: null };

test.each([
  { by: "a member", recorded: { ...NOBODY, referrerMemberId: "m1" } },
  { by: "a typed name", recorded: { ...NOBODY, referrerName: "A friend" } },
  { by: "a group alone", recorded: { ...NOBODY, groupLabel: "Company offer" } },
])("a referral by $by is seen to be cleared, though the answer was lost", async ({ recorded }) => {
  // A network error leaves open whether the server carried out the change, which is the state this
  // test is about.
  mockSet.mockRejectedValue(new TypeError("Failed to fetch"));
  const known = { referral: recorded, referrerNumber: null } as MemberReferral;
  const { result, rerender } = await renderHook((facts: MemberReferral) => useMemberReferral({ businessId: "gym", memberId: "m", known: facts }), {
    initialProps: known,
  });
  const onChanged = jest.fn();
  await act(async () => result.current.change(null, onChanged));
  // While the facts still show the referral, the failure is displayed and the callback has not
  // run, so the panel would keep its sheet open.
  expect([result.current.status?.tone, onChanged.mock.calls.length]).toEqual(["danger", 0]);
  // The record read again has no referral left, which proves that the clear went through.
  await rerender({ referral: null, referrerNumber: null });
  expect([result.current.status?.message, onChanged.mock.calls.length]).toEqual(["", 1]);
});

describe("the search for a referrer", () => {
  beforeEach(() => {
    // The search waits on a timer, so the fake clock lets the test step to the exact millisecond.
    // Real timers return after each test.
    jest.useFakeTimers();
    mockSearch.mockReset();
  });
  afterEach(() => jest.useRealTimers());

  const hit = (index: number) => ({ id: `m${index}`, displayName: `Member ${index}`, memberNumber: `000${index}` });
  const type = (text: string) => fireEvent.changeText(screen.getByLabelText("Search members to set as the referrer"), text);
  // The async variant also lets promises settle between timers, so the answer of the mocked search
  // is rendered before the next line looks.
  const pause = (ms: number) => act(async () => jest.advanceTimersByTimeAsync(ms));

  test("asks once after the last keystroke, and never offers the member itself", async () => {
    // Eight hits are more than the component shows, so the cut to six is tested too.
    mockSearch.mockResolvedValue({ members: Array.from({ length: 8 }, (_, index) => hit(index)) });
    const picks: ReferralPick[] = [];
    await render(
      <ReferralMemberSearch businessId="gym" excludeMemberId="m2" picked={null} disabled={false} onPick={(pick) => picks.push(pick)} onClear={jest.fn()} />,
    );
    // Edits come 200 ms apart, less than the 300 ms pause, so each one cancels the timer before
    // it. The last edit falls at 600 ms and its search is due at 900: the loop ends at 800, and
    // the 100 ms after it complete the wait.
    for (const text of ["a", "as", "ash", " asha "]) {
      await type(text);
      await pause(200);
    }
    await pause(100);
    // One call, with the spaces around the text removed.
    expect(mockSearch.mock.calls).toEqual([[{ query: "asha" }]]);
    // Of the first six hits, 0 to 5, the excluded m2 drops out and leaves five. Hit 6 does not
    // move up, because the cut comes before the filter.
    expect(screen.getAllByRole("button").map((button) => button.props.accessibilityLabel ?? button.props["aria-label"])).toEqual(
      [0, 1, 3, 4, 5].map((index) => `Set Member ${index} as the referrer`),
    );
    await fireEvent.press(screen.getByRole("button", { name: "Set Member 1 as the referrer" }));
    expect(picks).toEqual([{ id: "m1", label: "Member 1 · 0001" }]);
  });

  test("takes a failure for no match, and one letter for no search", async () => {
    mockSearch.mockRejectedValue(new Error("no answer"));
    await render(<ReferralMemberSearch businessId="gym" excludeMemberId={null} picked={null} disabled={false} onPick={jest.fn()} onClear={jest.fn()} />);
    await type("zz");
    await pause(300);
    expect(screen.getByText("No existing member matches this text.")).toBeTruthy();
    // Three characters as typed but one after trimming, which is below the shortest query. The
    // earlier message goes and no second request is sent.
    await type(" z ");
    await pause(300);
    expect(screen.queryByText("No existing member matches this text.")).toBeNull();
    expect(mockSearch).toHaveBeenCalledTimes(1);
  });
});
