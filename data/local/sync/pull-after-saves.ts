import { subscribeSaves } from "@/api/saves";
import { pullNow } from "./sync-engine";
import { getActiveScope, isSyncRunning, readActiveScope } from "./sync-state";

let isWanted = false;
let isPulling = false;

/** From now on the gym's copy is pulled once after saves. Gives the function that ends it. */
export function pullAfterSaves(): () => void {
  return subscribeSaves((since) => {
    // Whoever has just pulled needs no further pull.
    if (since !== undefined) return undefined;
    isWanted = true;
    void pullWhileWanted();
    return undefined;
  });
}

async function pullWhileWanted(): Promise<void> {
  if (isPulling) return;
  isPulling = true;
  while (isWanted) {
    isWanted = false;
    const scope = getActiveScope() ?? (await readActiveScope());
    if (!scope) break;
    // A pull under way may have been answered before the save landed.
    isWanted = isSyncRunning(scope);
    await pullNow(scope).catch(() => undefined);
  }
  isPulling = false;
}
