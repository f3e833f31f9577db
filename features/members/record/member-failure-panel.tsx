import type { ApiFailureKind } from "@/api/api-outcome";
import { SignInButton } from "@/features/frame/sign-in-button";
import { TextPanel } from "@/features/frame/text-panel";
import { ActionButton } from "@/ui/blocks/action-button";

type MemberFailurePanelProps = {
  kind: ApiFailureKind;
  onRetry: () => void;
  /** Stands over a failure that says nothing about the session or the access. */
  title: string;
  /** What stands out after a refusal: the members list leads to sign-in, a member's record back to itself. */
  mainAction: "sign-in" | "retry";
};

export function MemberFailurePanel({ kind, onRetry, title, mainAction }: MemberFailurePanelProps) {
  const { refusal, text } = FAILURES[kind];
  const signsIn = mainAction === "sign-in";
  return (
    <TextPanel title={refusal ?? title} text={text}>
      <ActionButton label="Try again" variant={refusal && signsIn ? "quiet" : "primary"} onPress={onRetry} />
      {refusal ? <SignInButton variant={signsIn ? "primary" : "quiet"} /> : null}
    </TextPanel>
  );
}

/** Only a refusal has a title of its own, and leads to sign-in. */
const FAILURES: Record<ApiFailureKind, { refusal?: string; text: string }> = {
  unauthorized: { refusal: "Session expired", text: "Your staff session expired or was ended. Sign in again to continue." },
  forbidden: { refusal: "Access removed", text: "Your access to this gym was removed. Sign in again to load the gyms you still belong to." },
  server: { text: "The staff API reported a server problem. Try again once the server recovers." },
  unavailable: { text: "The staff API could not load this read-only view." },
};
