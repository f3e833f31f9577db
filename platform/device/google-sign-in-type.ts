/** What the application uses of the phone's Google sign-in. Its failures may carry a `code` and a `message`. */
export type GoogleSignIn = {
  configure: (options: { webClientId: string; iosClientId?: string }) => void;
  hasPlayServices: (options: { showPlayServicesUpdateDialog: boolean }) => Promise<unknown>;
  signOut: () => Promise<unknown>;
  signIn: () => Promise<{ type: "cancelled" | "success" | "noSavedCredentialFound"; data?: { idToken?: string | null } | null }>;
  getTokens: () => Promise<{ idToken?: string | null }>;
};
