/*
 * Sends raw HTTP requests to a running test server and checks the status that comes back. One
 * server is started for the whole file and shared by the tests, with the project's public folder
 * as its web root.
 */
import { request as send } from "node:http";
import { networkInterfaces } from "node:os";
import { startTestServer, type TestServer } from "@/server/testing/test-server";
import { PROJECT_ROOT } from "../scripts/project-root";

let server: TestServer;
beforeAll(async () => {
  server = await startTestServer({ webRoot: `${PROJECT_ROOT}/public` });
});
afterAll(() => server.close());

type Sent = { host?: string; method?: string; path: string; headers?: Record<string, string>; body?: Buffer };

/** What `fetch` would not let through. */
function statusOf({ host = "localhost", method = "GET", path, headers, body }: Sent): Promise<number | undefined> {
  return new Promise((resolve, reject) => {
    // The body of the answer is not needed, but it has to be drained with resume, or the response
    // would stay paused and hold its connection open.
    const sending = send({ host, port: server.port, method, path, headers }, (answer) => resolve(answer.resume().statusCode));
    sending.on("error", reject).end(body);
  });
}

test("of this machine's addresses only the one that nobody else can reach answers", async () => {
  const addresses = Object.values(networkInterfaces()).flatMap((found = []) => found.map(({ address }) => address));
  // An address that refuses the connection becomes null instead of failing the whole batch, and is
  // then filtered out below.
  const answers = await Promise.all(addresses.map((host) => statusOf({ host, path: "/" }).catch(() => null)));
  expect(addresses.filter((_, index) => answers[index])).toEqual(["127.0.0.1"]);
});

// The body of 17 MiB stands just above the limit of 16 MiB, and 300 letters exceed the 255 that
// common file systems allow in a name.
test.each<{ rule: string; sent: Sent; status: number }>([
  { rule: "a body over the limit", sent: { method: "POST", path: "/api/v1/rpc/me", body: Buffer.alloc(17 * 1024 * 1024) }, status: 413 },
  { rule: "a name with a zero byte", sent: { path: "/%00" }, status: 404 },
  { rule: "a name longer than any file's", sent: { path: `/${"a".repeat(300)}` }, status: 404 },
  { rule: "a host with a user", sent: { path: "/", headers: { host: "a@b" } }, status: 400 },
  { rule: "a method that repeats the request", sent: { method: "TRACE", path: "/" }, status: 405 },
])("$rule is refused with $status", async ({ sent, status }) => {
  expect(await statusOf(sent)).toBe(status);
});

test.each<{ rule: string; headers: Record<string, string> }>([
  { rule: "a page of another origin", headers: { origin: "http://localhost:1" } },
  { rule: "a page whose name was made to lead here", headers: { host: "gym.example" } },
])("the trial controls refuse $rule", async ({ headers }) => {
  // The plain request must succeed first: it shows that the controls are switched on, so that the
  // 404 below comes from the header.
  expect(await statusOf({ path: "/trial/calls" })).toBe(200);
  expect(await statusOf({ path: "/trial/calls", headers })).toBe(404);
});
