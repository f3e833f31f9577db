/*
 * Shows why a read failed, in one of two forms: a lost session or lost access leads to the
 * sign-in, while other failures carry the caller's title and a retry.
 */
import { useRouter } from "expo-router";
import type { ApiFailureKind } from "@/data/local/api-outcome";
import { TextPanel } from "@/features/shell/text-panel";
import { ActionButton } from "@/ui/action-button";

type FailurePanelProps = {
  kind: ApiFailureKind;
  onRetry: () => void;
  /** Stands over a failure that says nothing about the session or the access. */
  title: string;
};

export function FailurePanel({ kind, onRetry, title }: FailurePanelProps) {
  const router = useRouter();
  // Undefined for a kind that has no entry, which is what sends it on to the general panel below.
  const refusal = REFUSALS[kind];
  if (refusal) {
    // The sign-in replaces this screen in the history, so going back does not return to the failed
    // view.
    return (
      <TextPanel {...refusal}>
        <ActionButton label="Try again" variant="quiet" onPress={onRetry} />
        <ActionButton label="Go to staff sign-in" onPress={() => router.replace("/staff/login")} />
      </TextPanel>
    );
  }
  // Any kind without an entry other than "server" gets the text for an unavailable API.
  return (
    <TextPanel title={title} text={kind === "server" ? SERVER_COPY : UNAVAILABLE_COPY}>
      <ActionButton label="Try again" onPress={onRetry} />
    </TextPanel>
  );
}

/**
 * The optional keys let a kind be left out, yet a misspelt one does not compile.
 */
const REFUSALS: { [Kind in ApiFailureKind]?: { title: string; text: string } } = {
  unauthorized: { title: "Session expired", text: "Your staff session expired or was ended. Sign in again to continue." },
  forbidden: { title: "Access removed", text: "Your access to this gym was removed. Sign in again to load the gyms you still belong to." },
};

const SERVER_COPY = "The staff API reported a server problem. Try again once the server recovers.";
const UNAVAILABLE_COPY = "The staff API could not load this read-only view.";
