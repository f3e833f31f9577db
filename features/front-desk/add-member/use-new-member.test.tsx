import { act, renderHook } from "@testing-library/react-native";
import { memberCreateFailureCopy } from "./create-rules";
import { saveNewMember } from "./save-new-member";
import { useNewMember } from "./use-new-member";

jest.mock("expo-router", () => ({ useRouter: () => ({}), useFocusEffect: () => undefined }));
jest.mock("./save-new-member", () => ({ saveNewMember: jest.fn() }));

test("a member who may be on the books already is sent again under the same key, until something else is typed", async () => {
  const save = jest.mocked(saveNewMember).mockResolvedValue({ kind: "form", message: memberCreateFailureCopy.notQueued });
  const { result } = await renderHook(() => useNewMember({ accountId: "staff", businessId: "gym", branches: [] }));
  for (const name of ["Zubin", "Zubin ", "Zubina"]) {
    await act(async () => result.current.type("displayName", name));
    await act(async () => result.current.save());
  }
  const [first, second, third] = save.mock.calls.map(([{ key }]) => key);
  expect(second).toBe(first);
  expect(third).not.toBe(first);
});
