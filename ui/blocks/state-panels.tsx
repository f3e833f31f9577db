/*
 * Panels that take the place of a screen's content while it loads, is empty or cannot be shown.
 * Apart from loading, which has a block of its own, each state only picks its words and perhaps
 * one button, and hands them to one shared panel. They hold no state: a panel stays until the
 * caller draws something else.
 */
import { useRouter } from "expo-router";
import { ThemedText } from "@/ui/text/themed-text";
import { ActionButton } from "./action-button";
import { LoadingBlock } from "./loading-block";
import { Panel } from "./panel";

export function LoadingState({ what }: { what: string }) {
  return <LoadingBlock what={what} />;
}

export function EmptyState({ title, detail }: { title: string; detail: string }) {
  return <StatePanel title={title} text={detail} />;
}

export function SessionExpiredState() {
  // `replace` puts the sign-in in this screen's place in the history, so going back does not lead
  // to the expired screen again.
  const router = useRouter();
  return (
    <StatePanel
      title="Session expired"
      text="Your staff session has expired or was ended. Sign in again to continue."
      action={{ label: "Go to staff sign-in", onPress: () => router.replace("/staff/login") }}
    />
  );
}

/** `section` begins the sentence: "Finance", "Team management". */
export function NoAccessState({ section }: { section: string }) {
  return (
    <StatePanel title="You don't have access" text={`${section} is not shared with your staff account. Ask the gym owner to grant access, then try again.`} />
  );
}

/**
 * `onRetry` is all that the button does; loading again and taking this panel away are up to the
 * caller.
 */
export function OfflineState({ onRetry }: { onRetry: () => void }) {
  return (
    <StatePanel
      title="Needs internet"
      text="This screen loads live data and needs a connection. The front-desk screens (members, check-in, cash payments) keep working offline."
      action={{ label: "Try again", onPress: onRetry }}
    />
  );
}

export function ServerState({ onRetry }: { onRetry: () => void }) {
  return <StatePanel title="Something went wrong" text="This screen could not be loaded. Try again." action={{ label: "Try again", onPress: onRetry }} />;
}

type StatePanelProps = {
  title: string;
  text: string;
  /**
   * Label and handler come as one object, so a button cannot have one without the other.
   */
  action?: { label: string; onPress: () => void };
};

function StatePanel({ title, text, action }: StatePanelProps) {
  return (
    <Panel title={title}>
      <ThemedText kind="body" tone="muted">
        {text}
      </ThemedText>
      {action ? <ActionButton label={action.label} onPress={action.onPress} /> : null}
    </Panel>
  );
}
