export type AuthFailure = { status?: number; code?: string; message?: string };

/** What the server answered: its data, or its refusal. An operation only fails when no answer arrived. */
export type AuthAnswer<Data> = { data: Data; error: null } | { data: null; error: AuthFailure };

export type AuthUser = { id: string; email: string; name: string };

export type AuthSession = { user: AuthUser; session: { id: string; expiresAt: string | number | Date } };

/** The client of the server's sign-in service, as the application uses it. */
export type AuthClient = {
  /** The text for the "cookie" header of other requests; empty when there is none, or when the browser adds it. */
  getCookie: () => Promise<string>;
  /** Null when nobody is signed in. */
  getSession: () => Promise<AuthAnswer<AuthSession | null>>;
  emailOtp: { sendVerificationOtp: (input: { email: string; type: "sign-in" }) => Promise<AuthAnswer<unknown>> };
  signIn: {
    emailOtp: (input: { email: string; otp: string }) => Promise<AuthAnswer<{ user: AuthUser } | null>>;
    social: (input: { provider: "google"; idToken: { token: string } }) => Promise<AuthAnswer<{ redirect: boolean; user?: AuthUser } | null>>;
  };
  /** Forgets the session here before the server is asked to end it. */
  signOut: () => Promise<AuthAnswer<unknown>>;
};

export type AuthClientOptions = {
  baseURL: string;
  /** The application's link scheme, by which the server knows requests of the phones. */
  scheme: string;
  /** Fails where something else than the server answered. */
  send: (request: string | URL | Request, init?: RequestInit) => Promise<Response>;
};
