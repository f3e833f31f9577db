import type { APIRequestContext, Page } from "@playwright/test";
import type { Trial } from "./journey";

/** Opens a session by a code, as the sign-in screen does, for journeys that begin behind it. */
export async function signIn(page: Page, trial: Trial, email: string): Promise<void> {
  await openSession(page.request, trial.origin, email);
}

/** The browser that the requests belong to keeps the session. */
export async function openSession(requests: APIRequestContext, origin: string, email: string): Promise<void> {
  const post = async (path: string, data: object) => {
    const response = await requests.post(`${origin}/api/v1/auth/${path}`, { data, headers: { origin } });
    if (!response.ok()) throw new Error(`${path} answered ${response.status()}: ${await response.text()}`);
  };
  await post("email-otp/send-verification-otp", { email, type: "sign-in" });
  const { code } = await (await requests.get(`${origin}/trial/code?email=${encodeURIComponent(email)}`)).json();
  await post("sign-in/email-otp", { email, otp: code });
}
