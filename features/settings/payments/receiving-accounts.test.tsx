/*
 * Runs the accounts panel inside `SectionData` against a mocked API, to see how saves and reads of
 * the list work together. One test makes two changes in a row without a fresh read between them;
 * the other loses the answer to a save and lets later reads settle it. `noteChange` is what sets
 * off a new read here.
 */
import { act, fireEvent, render, screen } from "@testing-library/react-native";
import { noteChange } from "@/api/saves";
import { SectionData } from "@/features/settings/section-data";
import { type ReceivingAccount, readSettings } from "@/features/settings/setting-reads";
import { ReceivingAccountsPanel } from "./receiving-accounts-panel";

/** Nobody tells of these saves, so that the list is not read again: as over a network that takes long. */
const mockApi = {
  receivingAccounts: { list: jest.fn(), create: jest.fn(), update: jest.fn() },
  branches: { list: async () => [] },
};
// Jest lifts this above the imports. That works because `mockApi` is looked up when `gymApi` is
// called, not when the mock is set up, and because its name begins with "mock".
jest.mock("@/api/gym-api", () => ({ gymApi: () => mockApi }));
jest.mock("@/platform/network/network-state", () => ({
  readNetworkState: async () => ({ connected: true, internetReachable: true }),
  subscribeNetworkState: () => () => {},
}));

const account = { id: "a", kind: "bank", label: "Harbour Bank", branchId: null, active: true, version: 1, editable: true } as ReceivingAccount;
/**
 * Finds buttons by their accessible name, hence "Deactivate Harbour Bank" where the row shows just
 * "Deactivate".
 */
const press = (name: string) => fireEvent.press(screen.getByRole("button", { name }));

/**
 * Returns once the first read has come in and the row is there. The list mock goes on giving the
 * same answer until a test replaces it.
 */
async function open(accounts: ReceivingAccount[]) {
  mockApi.receivingAccounts.list.mockResolvedValue({ accounts });
  await render(
    <SectionData load={() => readSettings.receivingAccounts("gym")} deps={["gym"]} what="the receiving accounts" section="Settings">
      {(register, amend) => <ReceivingAccountsPanel accountId="owner" businessId="gym" {...register} amend={amend} />}
    </SectionData>,
  );
  await screen.findByText("Harbour Bank");
}

test("the next change goes on from the answer to the last one, though the list is not read again yet", async () => {
  const { update } = mockApi.receivingAccounts;
  await open([account]);
  // The list mock still holds version 1, so the 2 expected by the second save can come from this
  // answer alone.
  update.mockResolvedValueOnce({ accounts: [{ ...account, active: false, version: 2 }] });
  await press("Deactivate Harbour Bank");
  expect(await screen.findByText("Harbour Bank deactivated.")).toBeTruthy();
  await press("Edit Harbour Bank");
  await fireEvent.press(screen.getByRole("checkbox", { name: /^Active/ }));
  update.mockResolvedValueOnce({ accounts: [{ ...account, version: 3 }] });
  await press("Save receiving account");
  expect(await screen.findByText("Receiving account saved.")).toBeTruthy();
  expect(update.mock.calls.map(([{ expectedVersion, active }]) => [expectedVersion, active])).toEqual([
    [1, false],
    [2, true],
  ]);
});

test("an account whose answer got lost is added once there is one more of its kind", async () => {
  const inactive = { ...account, active: false };
  // The inactive account already bears the label about to be added, so finding that label in the
  // list proves nothing about the save.
  await open([inactive]);
  mockApi.receivingAccounts.create.mockRejectedValue(new Error("no answer"));
  await press("Add receiving account");
  await fireEvent.changeText(screen.getByLabelText("Label"), "Harbour Bank");
  // The panel and the open form each have a button of this name; the last one is the form's.
  await fireEvent.press(screen.getAllByRole("button", { name: "Add receiving account" }).at(-1)!);
  // This read still finds one account, so the save stays open and the form says that it may have
  // gone through.
  await act(async () => noteChange());
  expect(screen.getByText(/^May have been saved/)).toBeTruthy();
  // Now a second account with the same label is listed, which is taken as the lost save having
  // arrived.
  mockApi.receivingAccounts.list.mockResolvedValue({ accounts: [inactive, { ...account, id: "b" }] });
  await act(async () => noteChange());
  expect(await screen.findByText("Receiving account added.")).toBeTruthy();
});
