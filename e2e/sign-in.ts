import type { Page } from "@playwright/test";
import type { Trial } from "./journey";

/** Opens a session by a code, as the sign-in screen does, for journeys that begin behind it. */
export async function signIn(page: Page, trial: Trial, email: string): Promise<void> {
  const post = async (path: string, data: object) => {
    const response = await page.request.post(`${trial.origin}/api/v1/auth/${path}`, { data, headers: { origin: trial.origin } });
    if (!response.ok()) throw new Error(`${path} answered ${response.status()}: ${await response.text()}`);
  };
  await post("email-otp/send-verification-otp", { email, type: "sign-in" });
  const { code } = await trial.get<{ code: string }>(`code?email=${encodeURIComponent(email)}`);
  await post("sign-in/email-otp", { email, otp: code });
}
