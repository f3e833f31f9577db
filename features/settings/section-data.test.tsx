/*
 * Walks one SectionData through loading, a change of deps, a failure, a retry and a refusal. Each
 * read stays open until the test settles it by its index, so what is on screen while a read runs
 * can be checked as well.
 */
import { act, fireEvent, render, screen } from "@testing-library/react-native";
import { ThemedText } from "@/ui/text/themed-text";
import { SectionData } from "./section-data";

// The panel sits behind an online gate, so the network is reported as connected and never changes.
jest.mock("@/platform/network/network-state", () => ({
  readNetworkState: async () => ({ connected: true, internetReachable: true }),
  subscribeNetworkState: () => () => {},
}));

/** Reads whose answers are given by hand. */
const reads: { answer: (data: string) => Promise<void>; fail: (error: object) => Promise<void> }[] = [];
const load = () =>
  new Promise<string>((resolve, reject) => {
    // Settling inside act lets React draw the result before the next expectation.
    reads.push({ answer: (data) => act(async () => resolve(data)), fail: (error) => act(async () => reject(error)) });
  });

test("the last good data stays while a read runs, but never beside a failure", async () => {
  // Only deps carry the gym; load ignores it, so the new deps alone must start the second read.
  const panelOf = (gym: string) => (
    <SectionData load={load} deps={[gym]} what="the profile" section="Settings">
      {(data) => <ThemedText>{data}</ThemedText>}
    </SectionData>
  );
  const { rerender } = await render(panelOf("gym"));
  expect(screen.getByText("Loading the profile…")).toBeTruthy();
  await reads[0]!.answer("Harbour");
  await rerender(panelOf("another gym"));
  expect(screen.getByText("Harbour")).toBeTruthy();
  await reads[1]!.fail({ status: 500 });
  expect(screen.queryByText("Harbour")).toBeNull();
  // The retry starts the third read, and while it runs the earlier data returns in place of the
  // failure.
  await fireEvent.press(screen.getByRole("button", { name: "Try again" }));
  expect(screen.getByText("Harbour")).toBeTruthy();
  await reads[2]!.fail({ status: 403 });
  expect(screen.getByText("Settings is not shared with your staff account. Ask the gym owner to grant access, then try again.")).toBeTruthy();
});
