import { canOpenLink, openLink } from "@/platform/device/links";
import { buildWhatsappAppUrl, buildWhatsappUrl } from "./chat-links";

/** Opens the chat in its application, else on its web site; fails when neither opens. */
export async function openChat(digits: string, text: string): Promise<void> {
  const application = buildWhatsappAppUrl(digits, text);
  try {
    if (await canOpenLink(application)) return await openLink(application);
  } catch {
    // The web site is next.
  }
  await openLink(buildWhatsappUrl(digits, text));
}
