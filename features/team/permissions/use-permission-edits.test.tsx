import { act, renderHook } from "@testing-library/react-native";
import { useSave } from "@/data/saves/use-save";
import { assignmentOf, BRANCHES } from "@/features/team/model/assignment.fixture";
import { usePermissionEdits } from "./use-permission-edits";

const PROPS = {
  businessId: "gym",
  assignment: assignmentOf({ role: "admin" }),
  branches: BRANCHES,
  switches: { measurement: false, announcement: false },
  onResults: () => {},
};

test("of several ticks that a busy phone hands over together, none is lost", async () => {
  const { result } = await renderHook(() => usePermissionEdits({ ...PROPS, saving: useSave({ title: "Permissions" }) }));
  const { toggle, toggleSwitch } = result.current;
  await act(async () => {
    toggle({ kind: "staff", capability: "attendance.check_in" });
    toggle({ kind: "finance", capability: "finance.claim.read" });
    toggleSwitch("measurement");
    toggleSwitch("announcement");
  });
  expect(result.current.stagedCount).toBe(4);
});
