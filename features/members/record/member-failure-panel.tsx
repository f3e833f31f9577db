import { useRouter } from "expo-router";
import type { ApiFailureKind } from "@/api/api-outcome";
import { TextPanel } from "@/features/frame/text-panel";
import { ActionButton } from "@/ui/blocks/action-button";

type FailurePanelProps = {
  kind: ApiFailureKind;
  onRetry: () => void;
  /** Stands over a failure that says nothing about the session or the access. */
  title: string;
};

export function FailurePanel({ kind, onRetry, title }: FailurePanelProps) {
  const router = useRouter();
  const { refusal, text } = memberFailureCopy[kind];
  return (
    <TextPanel title={refusal ?? title} text={text}>
      <ActionButton label="Try again" variant={refusal ? "quiet" : "primary"} onPress={onRetry} />
      {refusal ? <ActionButton label="Go to staff sign-in" onPress={() => router.replace("/staff/login")} /> : null}
    </TextPanel>
  );
}

/** Only a refusal has a title of its own, and leads to sign-in. */
export const memberFailureCopy: Record<ApiFailureKind, { refusal?: string; text: string }> = {
  unauthorized: { refusal: "Session expired", text: "Your staff session expired or was ended. Sign in again to continue." },
  forbidden: { refusal: "Access removed", text: "Your access to this gym was removed. Sign in again to load the gyms you still belong to." },
  server: { text: "The staff API reported a server problem. Try again once the server recovers." },
  unavailable: { text: "The staff API could not load this read-only view." },
};
