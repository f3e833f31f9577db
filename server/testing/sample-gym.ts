import { arrange } from "./arrange-gym";
import { type SignedIn, startTestServer, type TestServer } from "./test-server";

/*
 * For tests of the server: a file that imports from here gets a server of its own with the sample gym, from before its first
 * test until after its last one.
 */

export let server: TestServer;
export let owner: SignedIn;
export let admin: SignedIn;
export let reception: SignedIn;
/** Works in the gym in a role without rights. */
export let trainer: SignedIn;
/** The gym's records, and what a test adds to them. */
export let gym: ReturnType<typeof arrange>;

beforeAll(async () => {
  server = await startTestServer();
  owner = server.signIn("owner@tovrek.test");
  admin = server.signIn("admin@tovrek.test");
  reception = server.signIn("reception@tovrek.test");
  trainer = server.signIn("trainer@tovrek.test");
  gym = arrange(server, owner);
});
afterAll(() => server.close());
