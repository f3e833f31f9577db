/*
 * Runs the decision on entering a gym against the real scope state and outbox, for one account and
 * three gyms. The steps build on each other: the save queued for the north stays queued to the
 * end, and what changes is the active gym, the confirmed switch and whether keys can be read.
 */
import { noteConfirmedSwitch, setSelectedBusinessId } from "@/auth/selected-gym";
import { DB_KEY_PREFIX, registerKnownScope } from "@/data/local/scopes/scope-store";
import { rememberSessionAccount } from "@/data/local/scopes/session-account";
import { setActiveScope } from "@/data/local/sync/sync-state";
import { buildAddMemberEnqueue } from "@/data/outbox/kinds/add-member";
import { enqueueOfflineWrite } from "@/data/outbox/outbox-db";
import { secureStorage } from "@/platform/storage/secure-storage";
import { readScopeEntry } from "./read-scope-entry";

const ACCOUNT = "0a6d3f0e-6f0c-4f43-9a53-0b1c2d3e4f50";
const [NORTH, SOUTH, WEST] = ["1b6d3f0e-6f0c-4f43-9a53-0b1c2d3e4f51", "2c6d3f0e-6f0c-4f43-9a53-0b1c2d3e4f52", "3d6d3f0e-6f0c-4f43-9a53-0b1c2d3e4f53"] as const;

const entry = (businessId: string) => readScopeEntry(ACCOUNT, businessId);

test("a gym opens unless another gym's saves wait here, or might", async () => {
  await rememberSessionAccount(ACCOUNT);
  await setActiveScope({ accountId: ACCOUNT, businessId: NORTH });
  expect(await entry(SOUTH)).toBe("switch-ok");

  // One save now waits in the north, which is also the active gym: entering it again is "stay",
  // while the south is held back by it.
  await enqueueOfflineWrite({ accountId: ACCOUNT, businessId: NORTH }, buildAddMemberEnqueue({ displayName: "Waits in the north" }));
  expect([await entry(NORTH), await entry(SOUTH)]).toEqual(["stay", "blocked-unsent"]);

  // A confirmed switch is looked at before the outbox is counted, so the same waiting save no
  // longer blocks; selecting the north again ends that.
  noteConfirmedSwitch(SOUTH);
  expect(await entry(SOUTH)).toBe("switch-ok");
  setSelectedBusinessId(NORTH);
  expect(await entry(SOUTH)).toBe("blocked-unsent");

  // What waits in the gym itself stands in nobody's way; a gym whose key cannot be read leaves it in doubt.
  await setActiveScope({ accountId: ACCOUNT, businessId: SOUTH });
  expect(await entry(NORTH)).toBe("switch-ok");
  await registerKnownScope({ accountId: ACCOUNT, businessId: WEST });
  // Taken before the spy replaces it, so that names without the key prefix still reach the real
  // storage.
  const read = secureStorage.getItem;
  jest.spyOn(secureStorage, "getItem").mockImplementation((name) => (name.startsWith(DB_KEY_PREFIX) ? Promise.reject(new Error("locked")) : read(name)));
  expect(await entry(NORTH)).toBe("blocked-unsent");
});
