/*
 * Renders the check-in resources inside a router and checks that the member's name appears in
 * three situations. The local readers, the assignment and the server are mocked, while the
 * translation of the member id and the choice between phone and server run for real. The mocks
 * read one mutable object, so a case sets what the phone knows before it renders.
 */
import { screen } from "@testing-library/react-native";
import { renderRouter } from "expo-router/testing-library";
import { Screen } from "@/features/frame/screen";
import { CheckInResources } from "./check-in-resources";

/**
 * Jest lifts the mock factories above this line and lets them use outside variables only if the
 * names begin with "mock". The fields are read when a reader is called, by which time the object
 * exists.
 */
const mockSaved = { sentAs: "", members: ["local:addMember-1"] };
jest.mock("@/data/local/readers", () => ({
  readLocalBranches: async () => [{ id: "north", name: "North" }],
  readLocalSingleton: async (_store: object, _table: string, id: string) =>
    mockSaved.members.includes(id) ? { id, memberNumber: "", displayName: "Asha", status: "active" } : null,
  withScopeReader: async (_account: string, _gym: string, read: (store: object) => unknown) =>
    read({ queryFirst: async () => ({ server_ref: mockSaved.sentAs }) }),
}));
jest.mock("@/data/outbox/offline-save-rights", () => ({ readLocalAssignmentId: async () => "assignment" }));

const mockGet = jest.fn(async ({ memberId }: { memberId: string }) => {
  // Only "on-server" is known here. The first case therefore passes only if the member is read
  // from the phone, and the second only if the local id is translated before the server is asked.
  if (memberId !== "on-server") throw { status: 400 };
  return { id: memberId, memberNumber: "0041", displayName: "Asha", status: "active" };
});
jest.mock("@/api/gym-api", () => ({
  gymApi: () => ({
    members: { get: mockGet },
    branches: { list: async () => [{ id: "north", name: "North" }] },
    attendanceVisits: { context: async () => ({ assignmentId: "assignment" }) },
  }),
}));
jest.mock("@/platform/network/network-state", () => ({ subscribeNetworkState: () => () => {} }));
jest.mock("@/platform/storage/secure-storage", () => jest.requireActual("@/platform/storage/secure-storage.node"));

// In the third case the phone has no such member, so the server is asked although online is false.
test.each([
  { rule: "a new member who waits to be sent", memberId: "local:addMember-1", sentAs: "", members: ["local:addMember-1"], online: true },
  { rule: "a new member who was sent meanwhile", memberId: "local:addMember-1", sentAs: "on-server", members: [], online: true },
  { rule: "somebody unknown to this phone, once the server is back", memberId: "on-server", sentAs: "", members: [], online: false },
])("$rule can be checked in", async ({ memberId, online, ...saved }) => {
  // Has to come before rendering, which starts the reads. Both fields are set each time, so
  // nothing carries over from the case before.
  Object.assign(mockSaved, saved);
  await renderRouter({
    index: () => (
      <Screen kind="form" title="Check in">
        <CheckInResources accountId="staff" businessId="gym" memberId={memberId} online={online} />
      </Screen>
    ),
  });
  expect(await screen.findByText("Asha")).toBeTruthy();
});
