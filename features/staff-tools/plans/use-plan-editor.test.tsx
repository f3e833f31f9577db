/*
 * Runs the plan editor hook against a mocked API whose answers get lost, and checks when a save
 * counts as done. Each test types, reviews and confirms; the first two then hand in a newer
 * catalogue by rerendering. The tests share the mocks and the attempts kept outside the hook. The
 * first two use the same scope for a new plan, so the second relies on the first having settled
 * its attempt.
 */
import { act, renderHook } from "@testing-library/react-native";
import type { ConfiguredPlan, PlanList } from "./membership-plan-rules";
import { usePlanEditor } from "./use-plan-editor";

/**
 * Jest lifts jest.mock above the other statements and lets its factory use outer variables only if
 * their names begin with "mock".
 */
const mockPlans = { list: jest.fn(), save: jest.fn() };
jest.mock("@/api/gym-api", () => ({ gymApi: () => ({ membershipPlans: mockPlans }) }));

/**
 * 90_000 paise are 900 rupees, the price that the tests type as "900".
 */
const mornings = {
  state: "configured",
  id: "r1",
  planId: "p1",
  planKind: "monthly",
  label: "Mornings",
  offered: true,
  priceMinor: 90_000,
  currency: "INR",
  scope: "all",
  branchIds: [],
  legacyDefault: false,
  reason: null,
  createdAt: "2031-01-01T00:00:00.000Z",
} satisfies ConfiguredPlan;
const listOf = (...plans: ConfiguredPlan[]): PlanList => ({ currency: "INR", plans, canConfigureBranchPlans: false, branchPlansEnabled: false });

const onSaved = jest.fn();
/**
 * The list alone is a prop of the rendered hook, so a rerender stands for a newer reading of the
 * catalogue. Without a plan the editor is for a new one.
 */
const openEditor = (list: PlanList, plan: ConfiguredPlan | null = null) =>
  renderHook((shown: { list: PlanList }) => usePlanEditor({ accountId: "owner", businessId: "gym", plan, onRevision: () => {}, onSaved, ...shown }), {
    initialProps: { list },
  });

test("a new plan whose answer got lost is added once the catalogue has one more of its kind, also for the next editor", async () => {
  const before = listOf(mornings);
  mockPlans.list.mockResolvedValue(before);
  mockPlans.save.mockRejectedValue(new Error("no answer"));
  const first = await openEditor(before);
  // Each step has an act of its own because review and confirm read the draft and the reviewed
  // copy from the latest render. In a single act, confirm would still find nothing reviewed and
  // return.
  await act(async () => first.result.current.edit({ label: "Mornings", priceText: "900" }));
  await act(async () => first.result.current.review());
  await act(async () => first.result.current.confirm());
  expect([first.result.current.message, onSaved.mock.calls]).toEqual([expect.stringMatching(/^May have been saved/), []]);
  // Unmounting drops the hook's own state, so what the next editor holds can only come from the
  // kept attempt.
  await first.unmount();

  const next = await openEditor(before);
  // One such plan was there before the save, so finding one proves nothing and the save stays
  // held. Two against one, below, settle it.
  expect([next.result.current.held?.payload.label, onSaved.mock.calls]).toEqual(["Mornings", []]);
  await next.rerender({ list: listOf(mornings, { ...mornings, id: "r2", planId: "p2" }) });
  expect(onSaved.mock.calls).toEqual([["Mornings added."]]);
});

test("staff hear only that it was saved once the catalogue shows it, also where it could not be read right before", async () => {
  // The first test left a call in onSaved, which would spoil the count here.
  onSaved.mockReset();
  mockPlans.list.mockRejectedValue(new Error("no answer"));
  mockPlans.save.mockRejectedValue(new Error("no answer"));
  // As the catalogue can't be read before sending, this empty list becomes the one to compare
  // with: none before, one after.
  const { result, rerender } = await openEditor(listOf());
  await act(async () => result.current.edit({ label: "Mornings", priceText: "900" }));
  await act(async () => result.current.review());
  await act(async () => result.current.confirm());
  expect(result.current.message).toMatch(/^May have been saved/);
  await rerender({ list: listOf(mornings) });
  expect([result.current.message, onSaved.mock.calls]).toEqual(["", [["Mornings added."]]]);
});

test("a plan that is there already is not sent where nobody answers how it stands now", async () => {
  mockPlans.save.mockReset();
  mockPlans.list.mockRejectedValue({ status: 500 });
  // A plan is given here, so confirm stops at the failed reading. A new plan, as in the test
  // above, would be sent all the same.
  const { result } = await openEditor(listOf(mornings), mornings);
  await act(async () => result.current.edit({ label: "Early mornings" }));
  await act(async () => result.current.review());
  await act(async () => result.current.confirm());
  expect([result.current.message, mockPlans.save.mock.calls]).toEqual(["Tovrek could not be reached. Check your connection and try again.", []]);
});
