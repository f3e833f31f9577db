/*
 * Stands between the loaded resources and the form, and mounts the form only after the phone's
 * note has been read, with the attempt found or null.
 */
import { TextPanel } from "@/features/frame/text-panel";
import { ActionButton } from "@/ui/blocks/action-button";
import { LoadingBlock } from "@/ui/blocks/loading-block";
import { BackToMember } from "./back-to-member";
import { LiveCheckInForm } from "./live-check-in-form";
import { usePendingCheckIn } from "./use-check-in-resources";
import type { LiveCheckInProps } from "./use-live-check-in";

/** No visit is sent before it is known whether an earlier attempt for this member is still open. */
export function PendingAttemptReader(props: Omit<LiveCheckInProps, "pendingAttempt">) {
  const { businessId, member, onRefreshContext } = props;
  const saved = usePendingCheckIn(props);
  if (saved.status === "loading") return <LoadingBlock what="any pending check-in attempt" />;
  // An unreadable note is not taken for a missing one, since the form would then offer a new
  // attempt while the old one may already be recorded. Reading again goes through the parent's
  // refresh, which also loads member and branches anew.
  if (saved.status === "error") {
    return (
      <TextPanel title="Pending attempt unavailable" text="A saved check-in could not be read safely. No new visit was sent.">
        <ActionButton label="Read saved attempt again" onPress={onRefreshContext} />
        <BackToMember businessId={businessId} memberId={member.id} />
      </TextPanel>
    );
  }
  return <LiveCheckInForm {...props} pendingAttempt={saved.data} />;
}
