import { ActionFeedback } from "@/features/finance/kit/attempt/action-feedback";

/** `what` names the screen or form as it begins a sentence: "Cash sessions". */
export function BusinessApiUnavailable({ what }: { what: string }) {
  return <ActionFeedback tone="error" message={`${what} needs the staff sign-in to be active. Sign in again — nothing was sent.`} />;
}
