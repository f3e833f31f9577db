import { useMemo, useState } from "react";
import { gymApi } from "@/api/gym-api";
import { useSave } from "@/data/saves/use-save";
import { withTimeout } from "@/data/saves/write-attempts";
import { flattenNotificationPages, markAllReadSummary } from "@/features/frame/staff-notifications";
import type { Outcome } from "@/features/staff-tools/outcome-line";
import { useFocusReload } from "@/ui/loading/focus-reload";
import { useOnlineQuery } from "@/ui/loading/online-query";
import { useScreenRefreshSlot } from "@/ui/loading/screen-refresh";
import { useFurtherPages } from "@/ui/loading/use-pages";

const PAGE = 20;

/**
 * The newest notifications, read anew each time the screen is shown, and the older pages that were asked for. Those stay until
 * everything is marked read. One mark at a time; no older page is asked for meanwhile.
 */
export function useNotificationInbox(businessId: string) {
  const { list, markRead, markAllRead } = useMemo(() => inboxCalls(businessId), [businessId]);
  const query = useOnlineQuery(() => list(), [businessId]);
  useFocusReload(query.reload);
  useScreenRefreshSlot({ reload: query.reload });

  const [note, setNote] = useState<Outcome | null>(null);
  const fail = (text: string) => setNote({ text, failed: true });
  const [clearings, setClearings] = useState(0);
  /** Older pages are not read again: what was marked here is known all the same. */
  const [readHere, setReadHere] = useState<ReadonlySet<string>>(new Set());
  const { busy, save } = useSave();
  const [marksAll, setMarksAll] = useState(false);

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
        fail("Older notifications could not be loaded. Try again.");
        return null;
      }
    },
  });
  const notifications = flattenNotificationPages([{ notifications: first?.notifications ?? [] }, { notifications: items ?? [] }]).map((notification) =>
    readHere.has(notification.id) ? { ...notification, readAt: notification.readAt ?? notification.createdAt } : notification,
  );

  function markOne(notificationId: string): void {
    save(async () => {
      setNote(null);
      try {
        await withTimeout(markRead(notificationId));
        setReadHere((held) => new Set(held).add(notificationId));
        query.reload();
      } catch {
        fail("The notification could not be marked read. Try again.");
      }
    });
  }

  function markAll(): void {
    save(async () => {
      setNote(null);
      setMarksAll(true);
      try {
        const { marked } = await withTimeout(markAllRead());
        setNote({ text: markAllReadSummary(marked), failed: false });
        setClearings((count) => count + 1);
        query.reload();
      } catch {
        fail("The inbox could not be marked read. Try again.");
      } finally {
        setMarksAll(false);
      }
    });
  }

  function loadOlder(): void {
    if (busy) return;
    setNote(null);
    void loadMore();
  }

  return { query, notifications, unread: first?.unread ?? 0, more, note, busy, marksAll, markOne, markAll, loadOlder };
}

function inboxCalls(businessId: string) {
  return {
    list: async (cursor?: string) => gymApi(businessId).staffNotifications.list({ limit: PAGE, cursor }),
    markRead: async (notificationId: string) => gymApi(businessId).staffNotifications.markRead({ notificationId }),
    markAllRead: async () => gymApi(businessId).staffNotifications.markAllRead(),
  };
}
