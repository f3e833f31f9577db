import { staffAuthClient } from "@/api/staff-auth";
import { readKnownScopes } from "@/data/local/scopes/scope-store";
import { readSessionAccount } from "@/data/local/scopes/session-account";
import { rememberInstallation } from "@/platform/storage/installation";
import { signOutStaff } from "./staff-session";

/** An iPhone's key store outlives a deleted application: who installs it again would find the last account signed in. */
export async function leaveEarlierInstallation(): Promise<void> {
  const isLeft = (await staffAuthClient?.getCookie()) || (await readSessionAccount()) || (await readKnownScopes()).length > 0;
  if (isLeft) await signOutStaff();
  rememberInstallation();
}
