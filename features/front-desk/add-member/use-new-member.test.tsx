/*
 * Drives the new-member hook without a screen and with saveNewMember mocked, so that each test
 * decides how the save ends. The tests look at what the hook passes to the save (key, branch,
 * referrer) and at what it shows or tells after a refusal. The mocks are shared by the whole file,
 * so calls from an earlier test may still be on record.
 */
import { act, renderHook } from "@testing-library/react-native";
import { confirmDialog } from "@/platform/page/confirm-dialog";
import { memberCreateFailureCopy, memberCreateFieldCopy } from "./create-rules";
import { saveNewMember } from "./save-new-member";
import { useNewMember } from "./use-new-member";

type Branch = { id: string };

// The focus effect does nothing here, so no test opens the member's screen.
jest.mock("expo-router", () => ({ useRouter: () => ({}), useFocusEffect: () => undefined }));
jest.mock("./save-new-member", () => ({ saveNewMember: jest.fn() }));
jest.mock("@/platform/page/confirm-dialog", () => ({ confirmDialog: jest.fn() }));

test("a member who may be on the books already is sent again under the same key, until something else is typed", async () => {
  const save = jest.mocked(saveNewMember).mockResolvedValue({ kind: "form", message: memberCreateFailureCopy.notQueued });
  const { result } = await renderHook(() => useNewMember({ accountId: "staff", businessId: "gym", branches: [] }));
  // "Zubin" and "Zubin " trim to the same input and must share a key, while "Zubina" is a
  // different member and needs a new one.
  for (const name of ["Zubin", "Zubin ", "Zubina"]) {
    await act(async () => result.current.type("displayName", name));
    await act(async () => result.current.save());
  }
  const [first, second, third] = save.mock.calls.map(([{ key }]) => key);
  expect(second).toBe(first);
  expect(third).not.toBe(first);
});

test("a home branch that has closed is not dropped unseen: the server refuses it, and then nothing is chosen", async () => {
  const refusal = { kind: "field", field: "homeBranchId", message: memberCreateFieldCopy.homeBranchId } as const;
  const save = jest.mocked(saveNewMember).mockResolvedValue(refusal);
  // The ids have the shape of UUIDs, since the draft check would refuse anything else before the
  // save is reached.
  const [closed, north, south] = [1, 2, 3].map((digit) => ({ id: `${digit}0000000-0000-4000-8000-000000000000` })) as [Branch, Branch, Branch];
  const draw = ({ branches }: { branches: Branch[] }) => useNewMember({ accountId: "staff", businessId: "gym", branches });
  const { result, rerender } = await renderHook(draw, { initialProps: { branches: [closed, north, south] } });
  await act(async () => result.current.type("displayName", "Zubin"));
  await act(async () => result.current.chooseBranch(closed.id));
  // Round one still sends the closed branch, and its refusal clears the choice. Round two has two
  // branches and no choice, so none is sent. Round three has one branch left, which is taken
  // without a tap.
  for (const branches of [[north, south], [north, south], [north]]) {
    await rerender({ branches });
    await act(async () => result.current.save());
  }
  // Only the last three calls belong to this test.
  expect(save.mock.calls.slice(-3).map(([{ input }]) => input.homeBranchId)).toEqual([closed.id, undefined, north.id]);
});

test("a referrer who is typed is asked for, and the one chosen before counts only once the text is emptied", async () => {
  // The reset drops earlier calls, because this test compares the whole list of calls.
  const save = jest.mocked(saveNewMember).mockReset().mockResolvedValue({ kind: "form", message: memberCreateFailureCopy.server });
  const { result } = await renderHook(() => useNewMember({ accountId: "staff", businessId: "gym", branches: [] }));
  await act(async () => result.current.type("displayName", "Zubin"));
  await act(async () => result.current.referrer.type("asha"));
  await act(async () => result.current.referrer.choose({ id: "asha", label: "Asha" }));
  await act(async () => result.current.referrer.type("ravi"));
  await act(async () => result.current.save());
  // The typed "ravi" is not chosen yet, so the save stops with a problem and nothing is sent,
  // although Asha was chosen before.
  expect([result.current.problem, save.mock.calls]).toEqual(["Choose the referring member from the search, or leave it blank.", []]);
  // A single space counts as emptied. It clears the problem without another save, and Asha counts
  // again.
  await act(async () => result.current.referrer.type(" "));
  expect(result.current.problem).toBe("");
  await act(async () => result.current.save());
  expect(save.mock.calls).toEqual([[expect.objectContaining({ referrerId: "asha" })]]);
});

test("whoever leaves the form during the save is told of a refusal", async () => {
  // A promise that the test settles itself keeps the save open until the form is gone.
  const refusal = Promise.withResolvers<Awaited<ReturnType<typeof saveNewMember>>>();
  jest.mocked(saveNewMember).mockReturnValue(refusal.promise);
  const { result, unmount } = await renderHook(() => useNewMember({ accountId: "staff", businessId: "gym", branches: [] }));
  await act(async () => result.current.type("displayName", "Zubin"));
  await act(async () => result.current.save());
  // The refusal must come after this, when no field is left to show it.
  await unmount();
  await act(async () => refusal.resolve({ kind: "field", field: "memberNumber", message: "Taken." }));
  // The message starts with the name that was typed, since the form is no longer there to show
  // whom it concerns.
  expect(confirmDialog).toHaveBeenCalledWith({ title: "Could not add this member", message: "Zubin: Taken.", confirmLabel: "OK" });
});
