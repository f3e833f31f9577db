/*
 * Shows the notification inbox of one gym, with a filter, a way to mark everything read and a way
 * to load older pages. `useNotificationInbox` holds the data and does the saving; the filter is
 * the one piece of state kept here. While a mark is being saved, `busy` disables the rows and both
 * actions together.
 */
import { useState } from "react";
import { filterNotifications, staffNotificationBadgeText } from "@/features/frame/staff-notifications";
import { OutcomeLine } from "@/ui/blocks/outcome-line";
import { Panel } from "@/ui/blocks/panel";
import { Choices } from "@/ui/forms/choices";
import { InlineAction } from "@/ui/forms/inline-action";
import { OnlineGate } from "@/ui/loading/online-gate";
import { ThemedText } from "@/ui/text/themed-text";
import { NotificationRow } from "./notification-row";
import { useNotificationInbox } from "./use-notification-inbox";

type Filter = "all" | "unread";

const FILTERS = [
  { value: "all", label: "All" },
  { value: "unread", label: "Unread" },
] as const;

/**
 * Speaks of the loaded pages because the filter knows no others: an unread notification may still
 * wait on an older page.
 */
const EMPTY: Record<Filter, string> = {
  all: "Nothing has arrived for this gym yet.",
  unread: "Every notification on the loaded pages is read.",
};

export function AllowedNotifications({ businessId }: { businessId: string }) {
  const inbox = useNotificationInbox(businessId);
  const { more, status, busy } = inbox;
  const [filter, setFilter] = useState<Filter>("all");
  // Filters what is already loaded, so switching sends no request, and a changed read mark is
  // taken into account on the next render.
  const shown = filterNotifications(inbox.notifications, filter);
  // The count comes with the first page from the server and covers more than the rows in view, so
  // it can be above zero while the unread filter shows nothing. An empty text takes away both the
  // count in the title and the action to mark all.
  const badge = staffNotificationBadgeText(inbox.unread);
  // The panel is built in a function, so the gate decides when it is drawn. Below the rows, `more`
  // rules the last action: "end" removes it, "loading" keeps it but disables it.
  return (
    <OnlineGate state={inbox.query} what="your notifications" section="Staff notifications">
      {() => (
        <Panel
          title={badge ? `Inbox · ${badge} unread` : "Inbox"}
          action={badge ? <InlineAction label={inbox.marksAll ? "Marking…" : "Mark all read"} disabled={busy} onPress={inbox.markAll} /> : null}
        >
          <Choices name="Which notifications" options={FILTERS} selected={filter} onSelect={setFilter} />
          <OutcomeLine {...status} />
          {shown.map((notification) => (
            <NotificationRow key={notification.id} notification={notification} disabled={busy} onMarkRead={() => inbox.markOne(notification.id)} />
          ))}
          {shown.length === 0 ? (
            <ThemedText kind="body" tone="muted">
              {EMPTY[filter]}
            </ThemedText>
          ) : null}
          {more === "end" ? null : (
            <InlineAction
              belowRows
              label={more === "loading" ? "Loading…" : "Load older notifications"}
              disabled={busy || more === "loading"}
              onPress={inbox.loadOlder}
            />
          )}
        </Panel>
      )}
    </OnlineGate>
  );
}
