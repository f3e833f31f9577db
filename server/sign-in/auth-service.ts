/*
 * Connects the sign-in library to the server's own records, clock and code sender, and gives back
 * one function that answers a web request. The before hook can stop a request for a code with
 * TOO_MANY_REQUESTS; the after hook reports a code once it has opened a session. What the library
 * stores goes through authStorage.
 */
import { randomUUID } from "node:crypto";
import { expo } from "@better-auth/expo";
import { betterAuth } from "better-auth";
import { APIError, createAuthMiddleware } from "better-auth/api";
import { emailOTP } from "better-auth/plugins";
import type { Service } from "@/server/calls/service";
import { secretFor } from "@/server/store/secrets";
import { authStorage } from "./auth-storage";
import { COOKIE_PREFIX, SESSION_DAYS } from "./session-cookie";

const AUTH_PATH = "/api/v1/auth";

/**
 * Counted by the server's clock, since authStorage shifts the expiry: a code sent at 10:00 ends at
 * 10:05.
 */
const CODE_SECONDS = 300;

/**
 * Signs in by an e-mail code or a Google ID token. Accounts are made by the seeds and by accepted invitations only; an unknown
 * address is told that its code was sent, like any other.
 */
export function createAuthService(service: Service, origin: string): (request: Request) => Promise<Response> {
  const { store, clock, codes, googleClientIds } = service;
  // Undefined for an empty list, and then no Google provider is configured at all.
  const [firstClientId] = googleClientIds;
  const auth = betterAuth({
    baseURL: origin,
    basePath: AUTH_PATH,
    secret: secretFor(store, "sessions"),
    database: authStorage(store, clock),
    // The page's own origin is whatever address it was opened under.
    trustedOrigins: (request) => ["tovrek://", ...(request ? [new URL(request.url).origin] : [])],
    advanced: { cookiePrefix: COOKIE_PREFIX, useSecureCookies: false, disableOriginCheck: false, database: { generateId: () => randomUUID() } },
    session: { expiresIn: SESSION_DAYS * 86_400, updateAge: 86_400 },
    account: { updateAccountOnSignIn: false },
    socialProviders: firstClientId ? { google: { clientId: [...googleClientIds], clientSecret: "", disableSignUp: true } } : {},
    rateLimit: { enabled: false },
    telemetry: { enabled: false },
    logger: { disabled: true },
    plugins: [
      expo(),
      emailOTP({
        otpLength: 6,
        expiresIn: CODE_SECONDS,
        allowedAttempts: 3,
        disableSignUp: true,
        storeOTP: "hashed",
        // The stored code is hashed, so the plain one has to be passed on here.
        sendVerificationOTP: async ({ email, otp }) => codes.send(email, otp),
      }),
    ],
    hooks: {
      before: createAuthMiddleware(async ({ path, body }) => {
        // Other paths return before mayAsk is called, so only requests for a code are put to it.
        if (path !== "/email-otp/send-verification-otp" || codes.mayAsk(String(body?.email), clock.time)) return;
        throw new APIError("TOO_MANY_REQUESTS", { code: "TOO_MANY_ATTEMPTS", message: "Too many codes were asked for. Try again later." });
      }),
      after: createAuthMiddleware(async ({ path, context }) => {
        // A wrong code opens no session and is therefore not reported as used.
        if (path === "/sign-in/email-otp" && context.newSession) codes.used(context.newSession.user.email);
      }),
    },
  });
  return (request) => auth.handler(request);
}
