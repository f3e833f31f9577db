/*
 * Follows texts from `useLiveText` to the mocked `announce` on fake timers, so that waits of
 * seconds take no time. One test drives the hook through a bare component, the other through the
 * member search, and both compare all that was announced, in order.
 */
import { act, render } from "@testing-library/react-native";
import { announce } from "@/platform/page/announce";
import { IsOpenContext } from "@/platform/page/in-front";
import { MemberSearch, type MemberSearchState } from "@/ui/forms/member-search";
import { useLiveText } from "./live-text";

jest.mock("@/platform/page/announce", () => ({ announce: jest.fn() }));

beforeEach(() => {
  jest.useFakeTimers();
  jest.mocked(announce).mockClear();
});
afterEach(() => jest.useRealTimers());

const pass = (ms: number) => act(async () => jest.advanceTimersByTime(ms));
/**
 * Joins the arguments of all calls, oldest first.
 */
const heard = () => jest.mocked(announce).mock.calls.flat();

function Line({ text }: { text: string }) {
  useLiveText(text);
  return null;
}

test("a phone speaks each text that stays, once, and none that is gone at once or out of sight", async () => {
  const { rerender } = await render(<Line text="Loading members…" />);
  // Half of the 1,000 ms that a text must stay: the next render clears the timer, so "Loading
  // members…" is never spoken.
  await pass(500);
  await rerender(<Line text="3 shown" />);
  await pass(5000);
  await rerender(
    <IsOpenContext value={false}>
      <Line text="4 shown" />
    </IsOpenContext>,
  );
  await pass(5000);
  expect(heard()).toEqual(["3 shown"]);
});

test("whoever searches for a member hears each time how many there are", async () => {
  const isha = { id: "1", displayName: "Isha Rao", memberNumber: "0001" };
  const search = (state: MemberSearchState) => (
    <MemberSearch label="Member" text="Isha" onChangeText={jest.fn()} onSearch={jest.fn()} onPick={jest.fn()} nobody="Nobody" state={state} />
  );
  const { rerender } = await render(search({ status: "found", hits: [isha] }));
  await pass(5000);
  // An equal text alone starts no new timer: the second "1 member found" is heard because this
  // state comes between.
  await rerender(search({ status: "searching", hits: [isha] }));
  await rerender(search({ status: "found", hits: [isha] }));
  await pass(5000);
  await rerender(search({ status: "found", hits: [] }));
  await pass(5000);
  expect(heard()).toEqual(["1 member found", "1 member found", "Nobody"]);
});
