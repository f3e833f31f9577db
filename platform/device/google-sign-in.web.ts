import type { GoogleSignIn } from "./google-sign-in-type";

export type { GoogleSignIn };

/** Google's sign-in is missing in a browser, where staff sign in by code. */
export async function loadGoogleSignIn(): Promise<GoogleSignIn | null> {
  return null;
}
