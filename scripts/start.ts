import { once } from "node:events";
import { type AddressInfo, createServer } from "node:net";
import { join } from "node:path";
import { startServer } from "@/server/start-server";
import { PROJECT_ROOT } from "./project-root";
import { readOptions } from "./read-options";
import { serveSources } from "./serve-sources";
import { ensureWebBuild } from "./web-build";

/** The application in the browser together with the service's interface; `--web ""` leaves the application out, `--dev` shows every edit of it. */
const values = readOptions(
  {
    port: { type: "string", default: "4600" },
    data: { type: "string", default: join(PROJECT_ROOT, "build/local-server.sqlite") },
    fresh: { type: "boolean", default: false },
    controls: { type: "boolean", default: false },
    still: { type: "boolean", default: false },
    web: { type: "string" },
    dev: { type: "boolean", default: false },
  },
  ["port"],
);

const WRONG_PORTS: Record<string, string | undefined> = {
  EADDRINUSE: "is taken",
  EACCES: "is kept for administrators",
  ERR_SOCKET_BAD_PORT: "does not exist",
};

main().catch((error: NodeJS.ErrnoException) => {
  const wrongPort = WRONG_PORTS[error.code ?? ""];
  if (wrongPort) console.error(`Port ${values.port} ${wrongPort}. Choose another one with --port.`);
  // Only a mistake in the code has a name of its own, and is looked for by its stack.
  else console.error(error.name === "Error" ? error.message : error);
  process.exit(1);
});

async function main(): Promise<void> {
  const googleClientId = process.env.EXPO_PUBLIC_GOOGLE_WEB_CLIENT_ID;
  // Before the application is built, and before `--fresh` empties the records.
  const port = await expectFree(Number(values.port));
  const { origin, close } = await startServer({
    port: values.dev ? 0 : port,
    dataFile: values.data,
    fresh: values.fresh,
    controls: values.controls,
    still: values.still,
    webRoot: values.web ?? (values.dev ? "" : ensureWebBuild()),
    googleClientIds: googleClientId ? [googleClientId] : [],
  });
  const address = values.dev ? await serveSources(port, origin) : origin;
  // Loads the sign-in library now, so that the first code comes at once.
  await fetch(`${origin}/api/v1/auth/get-session`);
  console.log(`
Tovrek Gym is ready: ${address}

Sign in with one of these addresses; the six-digit code appears here.
  owner@tovrek.test      owner of the sample gym
  admin@tovrek.test      administrator
  manager@tovrek.test    administrator who sees no money
  reception@tovrek.test  front desk
  new@tovrek.test        has no gym yet
`);
  for (const signal of ["SIGINT", "SIGTERM"] as const) process.once(signal, () => void close().then(() => process.exit(0)));
}

/** The port itself, or any free one for 0. Fails as the local server does when it can't have it. */
async function expectFree(port: number): Promise<number> {
  const probe = createServer().listen(port, "127.0.0.1");
  await once(probe, "listening");
  const free = (probe.address() as AddressInfo).port;
  await once(probe.close(), "close");
  return free;
}
