/*
 * Chooses the panel for a failed staff API read by the kind of failure, and with it the ways out
 * that are offered.
 */
import type { ApiFailureKind } from "@/api/api-outcome";
import { reportPendingDeniedCopy } from "@/data/outbox/kinds/cash-report";
import { SignInButton } from "@/features/frame/sign-in-button";
import { TextPanel } from "@/features/frame/text-panel";
import { ActionButton } from "@/ui/blocks/action-button";

type FailurePanelProps = { kind: ApiFailureKind; onRetry: () => void; title: string };

export function FailurePanel({ kind, onRetry, title }: FailurePanelProps) {
  switch (kind) {
    // The caller's title is not used here, since the panel speaks of the session and not of the
    // view that failed.
    case "unauthorized":
      return (
        <TextPanel title="Session expired" text="Your staff session expired or was ended. Sign in again to continue.">
          <ActionButton label="Try again" variant="quiet" onPress={onRetry} />
          <SignInButton />
        </TextPanel>
      );
    // Has no button: the panel explains the refusal and offers no retry.
    case "forbidden":
      return <TextPanel title={title} text={reportPendingDeniedCopy} />;
    case "server":
    // Shares the panel of "server", so both kinds read the same and can be retried.
    case "unavailable":
      return (
        <TextPanel title={title} text="The staff API could not load this view.">
          <ActionButton label="Try again" onPress={onRetry} />
        </TextPanel>
      );
  }
}
