/*
 * Fetches addresses from one server that serves a tiny build out of a temporary folder, and tells
 * by type, body and headers what was answered. A file beside the web root stands for what must not
 * get out. The server is shared by the tests, which only read.
 */
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { startTestServer, type TestServer } from "@/server/testing/test-server";

let server: TestServer;
const folder = mkdtempSync(join(tmpdir(), "tovrek-web-"));
const webRoot = join(folder, "web");

beforeAll(async () => {
  // Creates the web root on the way, so it has to come before the files are written.
  mkdirSync(join(webRoot, "_expo/static"), { recursive: true });
  writeFileSync(join(folder, "secret.txt"), "secret");
  writeFileSync(join(webRoot, "index.html"), "<title>Tovrek Gym</title>");
  // Seven characters 500 times make the 3500 that the last test expects.
  writeFileSync(join(webRoot, "_expo/static/entry-1a2b.js"), "start()".repeat(500));
  writeFileSync(join(webRoot, "database.wasm"), "\0asm");
  server = await startTestServer({ webRoot });
});
afterAll(async () => {
  await server.close();
  rmSync(folder, { recursive: true });
});

test.each([
  { path: "/", type: "text/html", opens: true },
  { path: "/staff/live/members/local%3A1?tab=notes", type: "text/html", opens: true },
  { path: "/..%2fsecret.txt", type: "text/html", opens: true },
  { path: "/%", type: "text/html", opens: true },
  { path: "/database.wasm", type: "application/wasm", opens: false },
  { path: "/_expo/static/entry-1a2b.js", type: "text/javascript", opens: false },
])("$path answers $type", async ({ path, type, opens }) => {
  // The encoded slash survives the client's parsing of the address, so the server itself has to
  // deal with the step upwards.
  const response = await fetch(server.origin + path);
  expect(response.status).toBe(200);
  expect(response.headers.get("content-type")).toContain(type);
  expect((await response.text()) === "<title>Tovrek Gym</title>").toBe(opens);
});

test("scripts travel compressed and are kept; what is gone from the build or belongs to the interface is not the application", async () => {
  const script = await fetch(`${server.origin}/_expo/static/entry-1a2b.js`, { headers: { "accept-encoding": "gzip" } });
  expect(Object.fromEntries(script.headers)).toMatchObject({ "content-encoding": "gzip", "cache-control": expect.stringContaining("immutable") });
  // The client unpacks the body itself, so this is the length of the original script although the
  // header says gzip.
  expect(await script.text()).toHaveLength(3500);
  const page = await fetch(server.origin);
  expect((await fetch(server.origin, { headers: { "if-none-match": page.headers.get("etag") ?? "" } })).status).toBe(304);
  // A missing build file must not be answered with the page, which a browser would try to run as a
  // script.
  for (const path of ["/_expo/static/entry-old.js", "/trial/nothing"]) expect((await fetch(server.origin + path)).status).toBe(404);
  expect((await fetch(`${server.origin}/api/v1/nothing`)).headers.get("content-type")).toContain("json");
});
