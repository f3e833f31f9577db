/*
 * Shows a failure with its text and a way to try again, and for some kinds a way to staff sign-in
 * as well.
 */
import { useRouter } from "expo-router";
import type { ApiFailureKind } from "@/api/api-outcome";
import { TextPanel } from "@/features/frame/text-panel";
import { ActionButton } from "@/ui/blocks/action-button";
import { memberFailureCopy } from "./member-failure-panel";

type FailurePanelProps = { kind: ApiFailureKind; onRetry: () => void; title: string };

/** Here the way back to the record comes first, unlike in the members list. */
export function FailurePanel({ kind, onRetry, title }: FailurePanelProps) {
  const router = useRouter();
  // A refusal takes the place of the caller's title and brings the sign-in button; without one the
  // title stands and retrying is the only action.
  const { refusal, text } = memberFailureCopy[kind];
  return (
    <TextPanel title={refusal ?? title} text={text}>
      <ActionButton label="Try again" onPress={onRetry} />
      {refusal ? <ActionButton label="Go to staff sign-in" variant="quiet" onPress={() => router.replace("/staff/login")} /> : null}
    </TextPanel>
  );
}
