import { staffAuth } from "@/api/staff-auth";
import { Note } from "@/ui/text/note";
import { ThemedText } from "@/ui/text/themed-text";
import { razorpayWebhookUrl } from "./razorpay-rules";

/** Where the payment service is to report; a build without a server knows the path alone. */
export function WebhookUrl({ path }: { path: string }) {
  return (
    <>
      <Note kind="caption" text="Paste this one-time webhook URL into the Razorpay dashboard now." />
      <ThemedText kind="label" selectable>
        {staffAuth.enabled ? razorpayWebhookUrl(staffAuth.apiOrigin, path) : path}
      </ThemedText>
    </>
  );
}
