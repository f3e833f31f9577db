import type { GoogleSignIn } from "./google-sign-in-type";

export type { GoogleSignIn };

/** The phone's Google sign-in, loaded when it is first needed. */
export async function loadGoogleSignIn(): Promise<GoogleSignIn | null> {
  return (await import("@react-native-google-signin/google-signin")).GoogleSignin;
}
