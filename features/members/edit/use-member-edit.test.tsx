/*
 * Runs the edit hook against a mocked server through a change, a newer record, a lost answer and a
 * second try.
 */
import { act, renderHook } from "@testing-library/react-native";
import { useMemberEdit } from "./use-member-edit";

/**
 * Jest lifts `jest.mock` above the imports and lets its factory refer to outer variables whose
 * names begin with `mock`.
 */
const mockServer = { update: jest.fn(), changeHomeBranch: jest.fn() };
jest.mock("@/api/gym-api", () => ({ gymApi: () => ({ members: mockServer }) }));

const asha = { id: "m", displayName: "Asha Rao", phone: "+91 98", email: "old@example.com", homeBranchId: "north" };

test("an edit sends only what was typed, also after a sync has brought a colleague's change, and leaves open what no answer tells", async () => {
  const facts = { businessId: "gym", mayMove: true, onClose: jest.fn() };
  const { result, rerender } = await renderHook(useMemberEdit, { initialProps: { ...facts, member: asha } });
  await act(async () => result.current.change({ phone: "+91 99" }));
  // Stands for the sync: email and branch differ from the first render, but neither was typed.
  await rerender({ ...facts, member: { ...asha, email: "new@example.com", homeBranchId: "south" } });

  mockServer.update.mockRejectedValueOnce(new TypeError("Network request failed"));
  await act(async () => result.current.submit());
  expect(result.current.status?.message).toMatch(/^May have been saved/);
  await act(async () => result.current.submit());
  expect(mockServer.update.mock.calls).toEqual(Array(2).fill([{ memberId: "m", phone: "+91 99" }]));
  // No branch call was made, and the sheet closed once, after the second submit.
  expect([mockServer.changeHomeBranch.mock.calls.length, facts.onClose.mock.calls.length]).toEqual([0, 1]);
});
