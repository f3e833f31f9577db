import { spawn } from "node:child_process";
import { join } from "node:path";
import { PROJECT_ROOT } from "./project-root";
import { ensureWebBuild } from "./web-build";

// The application in the browser together with the service's interface: builds what is missing, then hands over to the server.
const webRoot = ensureWebBuild();
const server = spawn(process.execPath, ["--import", "tsx", join(PROJECT_ROOT, "server/main.ts"), "--web", webRoot, ...process.argv.slice(2)], {
  cwd: PROJECT_ROOT,
  stdio: "inherit",
});
for (const signal of ["SIGINT", "SIGTERM"] as const) process.on(signal, () => server.kill(signal));
server.on("exit", (code) => process.exit(code ?? 0));
