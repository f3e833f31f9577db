import { useMemo, useState } from "react";
import { gymApi } from "@/api/gym-api";
import { type SaveEnding, sendUnkeyed } from "@/data/saves/send-attempt";
import { useToldSave } from "@/data/saves/use-told-save";
import { flattenNotificationPages, markAllReadSummary } from "@/features/frame/staff-notifications";
import { useOnlineQuery } from "@/ui/loading/online-query";
import { useScreenRefreshSlot } from "@/ui/loading/screen-refresh";
import { useFurtherPages } from "@/ui/loading/use-pages";

const PAGE = 20;

/**
 * The newest notifications, and the older pages that were asked for. Those stay until everything is marked read. One mark at a
 * time; no older page is asked for meanwhile.
 */
export function useNotificationInbox(businessId: string) {
  const { list, markRead, markAllRead } = useMemo(() => inboxCalls(businessId), [businessId]);
  const query = useOnlineQuery(() => list(), [businessId]);
  useScreenRefreshSlot({ reload: query.reload });

  const { busy, subject, status, run, say, clear } = useToldSave({ title: "Notifications", facts: query.data });
  const [clearings, setClearings] = useState(0);
  /** Older pages are not read again: what was marked here is known all the same. */
  const [readHere, setReadHere] = useState<ReadonlySet<string>>(new Set());

  const first = query.data;
  const { items, more, loadMore } = useFurtherPages({
    listKey: `${businessId}:${clearings}`,
    first: first && { items: first.notifications, nextCursor: first.nextCursor },
    idOf: ({ id }) => id,
    loadPage: async (cursor) => {
      try {
        const page = await list(cursor);
        return { items: page.notifications, nextCursor: page.nextCursor };
      } catch {
        say("Older notifications could not be loaded. Try again.", "danger");
        return null;
      }
    },
  });
  const notifications = flattenNotificationPages([{ notifications: first?.notifications ?? [] }, { notifications: items ?? [] }]).map((notification) =>
    readHere.has(notification.id) ? asRead(notification) : notification,
  );

  const mark = <Answer>(name: string, send: () => Promise<Answer>, ending: SaveEnding<Answer, InboxPage>) =>
    run(() => sendUnkeyed(send, ending), { subject: name });

  const markOne = (notificationId: string) =>
    mark(notificationId, () => markRead(notificationId), {
      // The row itself shows it.
      saved: () => {
        setReadHere((held) => new Set(held).add(notificationId));
        return "";
      },
      amend: () =>
        query.amend((page) => {
          // A page that was read meanwhile may count it as read already.
          const row = page.notifications.find(({ id }) => id === notificationId);
          const isCounted = row ? row.readAt === null : page === first;
          return isCounted ? { ...page, unread: page.unread - 1 } : page;
        }),
      ...failing("The notification could not be marked read. Try again."),
      isThere: (newest) => newest.notifications.some(({ id, readAt }) => id === notificationId && readAt !== null),
    });

  const markAll = () =>
    mark("all", markAllRead, {
      saved: (answer) => {
        setClearings((count) => count + 1);
        return markAllReadSummary(answer?.marked ?? first?.unread ?? 0);
      },
      amend: () => query.amend((page) => ({ ...page, unread: 0, notifications: page.notifications.map(asRead) })),
      ...failing("The inbox could not be marked read. Try again."),
      isThere: (newest) => newest.unread === 0,
    });

  function loadOlder(): void {
    if (busy) return;
    clear();
    void loadMore();
  }

  return { query, notifications, unread: first?.unread ?? 0, more, status, busy, marksAll: busy && subject === "all", markOne, markAll, loadOlder };
}

type InboxPage = Awaited<ReturnType<ReturnType<typeof inboxCalls>["list"]>>;

const asRead = (notification: InboxPage["notifications"][number]) => ({ ...notification, readAt: notification.readAt ?? notification.createdAt });

/** The same sentence for a refusal and for no answer: a mark does no harm when it is made again. */
const failing = (message: string) => ({ refused: () => message, unclear: () => message });

function inboxCalls(businessId: string) {
  return {
    list: async (cursor?: string) => gymApi(businessId).staffNotifications.list({ limit: PAGE, cursor }),
    markRead: async (notificationId: string) => gymApi(businessId).staffNotifications.markRead({ notificationId }),
    markAllRead: async () => gymApi(businessId).staffNotifications.markAllRead(),
  };
}
