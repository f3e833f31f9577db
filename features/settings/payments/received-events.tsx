/*
 * Lists what the gym has received from Razorpay, or one line of text while loading, when there is
 * nothing, or after a failure. The query belongs to the caller: its status picks the view, its
 * data goes through `razorpayEventRows` for order and labels, and its `reload` hangs on the retry
 * button. Any status other than "ready" and "loading" is treated as a failure.
 */
import type { ApiClient } from "@/api/staff-api";
import { SettingRow } from "@/features/settings/setting-row";
import { ActionButton } from "@/ui/blocks/action-button";
import type { OnlineQueryState } from "@/ui/loading/online-query";
import { GroupHeading } from "@/ui/text/group-heading";
import { ThemedText } from "@/ui/text/themed-text";
import { razorpayEventRows, razorpayEventsEmptyCopy, razorpayEventsErrorCopy } from "./razorpay-rules";

type Events = Awaited<ReturnType<ApiClient["razorpayPayments"]["events"]>>["events"];

/** What the payment service has told the server. */
export function ReceivedEvents({ events }: { events: OnlineQueryState<Events> }) {
  // A ready but empty list falls through to the text, where the status is asked again to tell it
  // from loading and failing.
  return (
    <>
      <GroupHeading text="Received events" />
      {events.status === "ready" && events.data.length > 0 ? (
        razorpayEventRows(events.data).map((row) => <SettingRow key={row.key} title={row.eventType} detail={row.receivedLabel} />)
      ) : (
        <ThemedText kind="body" tone="muted" aria-live="polite">
          {events.status === "loading" ? "Loading events…" : events.status === "ready" ? razorpayEventsEmptyCopy : razorpayEventsErrorCopy}
        </ThemedText>
      )}
      {events.status === "ready" || events.status === "loading" ? null : (
        <ActionButton label="Try loading events again" variant="quiet" onPress={events.reload} />
      )}
    </>
  );
}
