import { takeLock, takeLockSoon } from "./browser-lock";
import { shareWithTabs } from "./other-tabs";

/** As in `device-lock.ts`; each tab of a browser runs a copy, and all of them share its storage and its session. */
export function withDeviceLock<Result>(name: string, work: () => Promise<Result>): Promise<Result> {
  return navigator.locks.request(`tovrek-gym ${name}`, work) as Promise<Result>;
}

/** Held by every tab that runs; a tab lets go of it only when it ends. */
const RUNNING = "tovrek-gym runs";

/** Nobody waits longer for a tab that hangs, or for one whose server is slow. */
const PATIENCE_MS = 5000;

let isAlone = false;
let endRun: () => void = () => undefined;

const sendOthersAway = shareWithTabs(RUNNING, () => location.reload());

export async function startBesideOthers(): Promise<void> {
  const running = takeLock(RUNNING, { mode: "shared" });
  // Also where it has yet to come: a tab would else stand in its own way.
  endRun = () => void running.then((release) => release());
  await Promise.race([running, new Promise((resolve) => setTimeout(resolve, PATIENCE_MS))]);
}

export async function withoutOthers<Result>(work: () => Promise<Result>): Promise<Result> {
  if (isAlone) return work();
  // Two tabs that sent each other away would both be gone.
  const letNextOne = await takeLockSoon("tovrek-gym sends the others away", PATIENCE_MS);
  isAlone = true;
  sendOthersAway("start anew");
  endRun();
  const release = await takeLockSoon(RUNNING, PATIENCE_MS);
  try {
    return await work();
  } finally {
    isAlone = false;
    await release();
    await startBesideOthers();
    await letNextOne();
  }
}
