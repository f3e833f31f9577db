import { isNewInstallation } from "@/platform/storage/installation";
import { secureStorage } from "@/platform/storage/secure-storage";

const FIRST_LAUNCH_KEY = "tovrek_gym_first_launch_seen";

/** Any stored value counts, and no sign-out deletes it. */
export async function readFirstLaunchSeen(): Promise<boolean> {
  return (await secureStorage.getItem(FIRST_LAUNCH_KEY).catch(() => null)) !== null;
}

/** Never fails; what could not be stored is shown again at the next start. */
export async function markFirstLaunchSeen(): Promise<void> {
  await secureStorage.setItem(FIRST_LAUNCH_KEY, "1").catch(() => undefined);
}

/** Must end before the session is asked for. Never fails; only the first start of an installation takes time for it. */
export async function beginInstallation(): Promise<void> {
  if (!isNewInstallation()) return;
  await secureStorage.deleteItem(FIRST_LAUNCH_KEY).catch(() => undefined);
  await import("@/auth/earlier-installation").then((earlier) => earlier.leaveEarlierInstallation()).catch(() => undefined);
}
