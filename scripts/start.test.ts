/*
 * Starts the local server as a process of its own with options it can't use, and expects one line
 * on its error output and exit code 1. Nothing here waits for a server to come up, as each start
 * has to end by itself.
 */
import { spawnSync } from "node:child_process";
import { once } from "node:events";
import { existsSync } from "node:fs";
import { type AddressInfo, createServer } from "node:net";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { PROJECT_ROOT } from "./project-root";

test.each([
  { mistake: "an option that does not exist", options: ["--frsh"], said: /^Unknown option '--frsh'\. The options are --port, / },
  { mistake: "an option without its value", options: ["--port"], said: /--port/ },
  { mistake: "a port in letters", options: ["--port", "abc"], said: /^--port takes a whole number, not "abc"\./ },
  { mistake: "a port above the last one", options: ["--port", "70000"], said: /^Port 70000 does not exist\./ },
  { mistake: "a folder for the records", options: ["--data", tmpdir()], said: /^The data file .+ cannot be used: / },
  { mistake: "a file of another kind for the records", options: ["--data", "README.md"], said: /^The data file README\.md cannot be used: / },
])("$mistake ends the start with one sentence", ({ options, said }) => {
  expectEnd(options, said);
});

// The first row adds no options, the second hands on `--dev`.
test.each([["npm start"], ["npm run dev", "--dev"]])("a taken port ends %s with one sentence, before the records are touched", async (_command, ...options) => {
  const other = createServer().listen(0, "127.0.0.1");
  await once(other, "listening");
  const { port } = other.address() as AddressInfo;
  const records = join(tmpdir(), `taken-port-${port}.sqlite`);
  // `spawnSync` halts this process until the start has ended, yet the port stays taken, since the
  // system holds the listening socket.
  expectEnd([...options, "--port", String(port), "--fresh", "--data", records], new RegExp(`^Port ${port} is taken\\.`));
  expect(existsSync(records)).toBe(false);
  other.close();
});

function expectEnd(options: string[], said: RegExp): void {
  // A case's options come last, so that its `--data` counts rather than the `:memory:` before it.
  const start = ["--import", "tsx", "scripts/start.ts", "--web", "", "--data", ":memory:", ...options];
  const { status, stderr } = spawnSync(process.execPath, start, { cwd: PROJECT_ROOT, encoding: "utf8" });
  expect(stderr).toMatch(said);
  // A stack trace would take several lines and fail here.
  expect(stderr.trim().split("\n")).toHaveLength(1);
  expect(status).toBe(1);
}
