/*
 * Shows why a member's record could not be had, with a retry, in wording shared with the front
 * desk's list.
 */
import { useRouter } from "expo-router";
import type { ApiFailureKind } from "@/data/local/api-outcome";
import { memberFailureCopy } from "@/features/front-desk/members/failure-panel";
import { TextPanel } from "@/features/shell/text-panel";
import { ActionButton } from "@/ui/action-button";

type FailurePanelProps = { kind: ApiFailureKind; onRetry: () => void; title: string };

/** Here the way back to the record comes first, unlike in the members list. */
export function FailurePanel({ kind, onRetry, title }: FailurePanelProps) {
  const router = useRouter();
  // A kind with a refusal puts it in place of the caller's title and adds the sign-in button; the
  // text comes from the kind either way.
  const { refusal, text } = memberFailureCopy[kind];
  return (
    <TextPanel title={refusal ?? title} text={text}>
      <ActionButton label="Try again" onPress={onRetry} />
      {refusal ? <ActionButton label="Go to staff sign-in" variant="quiet" onPress={() => router.replace("/staff/login")} /> : null}
    </TextPanel>
  );
}
