/*
 * Starts the local server from the command line, prints where it listens and which sample accounts
 * can sign in, and keeps it running until a signal arrives. Options are read once at load, and
 * main hands them to startServer.
 */
import { mkdirSync } from "node:fs";
import { dirname, join } from "node:path";
import { parseArgs } from "node:util";
import { FileInUseError } from "@/server/store/store";
import { startServer } from "./start-server";

const { values } = parseArgs({
  options: {
    port: { type: "string", default: "4600" },
    data: { type: "string", default: join(process.cwd(), "build", "local-server.sqlite") },
    fresh: { type: "boolean", default: false },
    controls: { type: "boolean", default: false },
    still: { type: "boolean", default: false },
    web: { type: "string" },
  },
});

async function main(): Promise<void> {
  // The folder must exist before the data file can be opened in it; one that is already there is
  // no error.
  mkdirSync(dirname(values.data), { recursive: true });
  const googleClientId = process.env.EXPO_PUBLIC_GOOGLE_WEB_CLIENT_ID;
  const { origin, close } = await startServer({
    port: Number(values.port),
    dataFile: values.data,
    fresh: values.fresh,
    controls: values.controls,
    still: values.still,
    webRoot: values.web,
    googleClientIds: googleClientId ? [googleClientId] : [],
  });
  // Loads the sign-in library now, so that the first code comes at once.
  await fetch(`${origin}/api/v1/auth/ok`);
  console.log(`
Tovrek Gym is ready: ${origin}

Sign in with one of these addresses; the six-digit code appears here.
  owner@tovrek.test      owner of the sample gym
  admin@tovrek.test      administrator
  manager@tovrek.test    administrator who sees no money
  reception@tovrek.test  front desk
  new@tovrek.test        has no gym yet
`);
  // The server is closed before the process exits. As each handler runs once, a second Ctrl+C
  // while closing ends the process at once.
  for (const signal of ["SIGINT", "SIGTERM"] as const) process.once(signal, () => void close().then(() => process.exit(0)));
}

main().catch((error: NodeJS.ErrnoException) => {
  // A taken port and a data file in use are ordinary mishaps and get a plain message; other errors
  // are printed whole.
  if (error.code === "EADDRINUSE") console.error(`Port ${values.port} is taken. Choose another one with --port.`);
  else console.error(error instanceof FileInUseError ? error.message : error);
  process.exit(1);
});
