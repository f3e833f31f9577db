/*
 * Checks that a recorded data loss is cleared only when the header can tell it on the focused
 * screen. The scope records are real, while focus, network, foreground and outbox are mocked. One
 * header is drawn three times, and the record must survive the first two.
 */
import { render, screen } from "@testing-library/react-native";
import { recordDataResetLoss } from "@/data/local/scopes/scope-wipes";
import { dataResetLosses } from "@/data/local/sync/sync-state";
import { LiveSyncHeader } from "./live-sync-header";
import type { StaffSyncState } from "./staff-sync";

/**
 * Jest lets a mock factory use outer variables whose names start with "mock". It is read on each
 * call, so a new value counts from the next render.
 */
let mockIsFocused = true;
jest.mock("expo-router", () => ({ useRouter: () => ({}), useIsFocused: () => mockIsFocused }));
jest.mock("@/features/frame/load-screens", () => ({ loadFrontDesk: async () => undefined }));
jest.mock("@/data/outbox/use-outbox", () => ({ useOutboxCounts: () => null }));
jest.mock("@/platform/device/application-state", () => ({ isInForeground: () => true, subscribeForeground: () => () => undefined }));
jest.mock("@/platform/network/network-state", () => ({ readNetworkState: async () => ({}), subscribeNetworkState: () => () => undefined }));

const scope = { accountId: "asha", businessId: "a" };
const snapshot = { hasSnapshot: false, cursor: null, lastSyncedAtMs: null, visitWindowStart: null, snapshotInProgress: false };
const sync: StaffSyncState = {
  status: "offline",
  syncing: false,
  snapshot,
  resetLoss: "unknown",
  refresh: () => undefined,
  refreshAsync: async () => undefined,
};
const header = (state: Partial<StaffSyncState> = {}) => <LiveSyncHeader {...scope} sync={{ ...sync, ...state }} />;

test("a loss stays on record until the bar in front says it", async () => {
  await recordDataResetLoss(scope, "unknown");
  // While syncing, the bar shows the progress instead of the loss.
  const { rerender } = await render(header({ status: "data-reset", syncing: true }));
  expect(screen.getByText(/Syncing… · /)).toBeTruthy();
  // The loss could be told now, but the screen isn't focused, so the record must stay.
  mockIsFocused = false;
  await rerender(header());
  expect(dataResetLosses.of(scope)).toBe("unknown");
  mockIsFocused = true;
  await rerender(header());
  expect(screen.getByText("Saved data was reset — unsent saves may be lost")).toBeTruthy();
  expect(dataResetLosses.of(scope)).toBeNull();
});
