import { staffAuth } from "@/api/staff-auth";
import { ThemedText } from "@/ui/text/themed-text";
import { razorpayWebhookUrl } from "./razorpay-rules";

/** Where the payment service is to report; a build without a server knows the path alone. */
export function WebhookUrl({ path }: { path: string }) {
  return (
    <>
      <ThemedText kind="caption" tone="muted">
        Paste this one-time webhook URL into the Razorpay dashboard now.
      </ThemedText>
      <ThemedText kind="label" selectable>
        {staffAuth.enabled ? razorpayWebhookUrl(staffAuth.apiOrigin, path) : path}
      </ThemedText>
    </>
  );
}
