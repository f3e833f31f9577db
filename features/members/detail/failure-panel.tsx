import { useRouter } from "expo-router";
import type { ApiFailureKind } from "@/data/local/api-outcome";
import { TextPanel } from "@/features/shell/text-panel";
import { ActionButton } from "@/ui/action-button";

type FailurePanelProps = { kind: ApiFailureKind; onRetry: () => void; title: string };

/** Here the way back to the record comes first, unlike in the members list. */
export function FailurePanel({ kind, onRetry, title }: FailurePanelProps) {
  const router = useRouter();
  const { text, ...refusal } = FAILURES[kind];
  return (
    <TextPanel title={refusal.title ?? title} text={text}>
      <ActionButton label="Try again" onPress={onRetry} />
      {refusal.title ? <ActionButton label="Go to staff sign-in" variant="quiet" onPress={() => router.replace("/staff/login")} /> : null}
    </TextPanel>
  );
}

/** Only a refusal has a title of its own, and leads to sign-in. */
const FAILURES: Record<ApiFailureKind, { title?: string; text: string }> = {
  unauthorized: { title: "Session expired", text: "Your staff session expired or was ended. Sign in again to continue." },
  forbidden: { title: "Access removed", text: "Your access to this gym was removed. Sign in again to load the gyms you still belong to." },
  server: { text: "The staff API reported a server problem. Try again once the server recovers." },
  unavailable: { text: "The staff API could not load this read-only view." },
};
