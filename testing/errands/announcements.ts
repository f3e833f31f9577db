/*
 * Sends and cancels announcements by working the hooks of the staff screens. Each errand reads
 * what the worker may act on, then hands sendPlain the hook, the steps to take, the signs of being
 * busy or failing, and a trace that describes the resulting record. A new announcement is
 * recognised by the worker's mark in its title, a cancelled one by its id.
 */
import { useAnnouncements } from "@/features/staff-tools/announcements/use-announcements";
import { useCompose } from "@/features/staff-tools/announcements/use-compose";
import { type Errand, NothingToDo, pickOne } from "./errand";
import { sendPlain } from "./plain-form";

const TWO_DAYS_MS = 2 * 86_400_000;

export const announce: Errand = async (worker) => {
  const { random, mark, context } = worker;
  const { canSend } = await worker.read((api) => api.announcements.access());
  if (!canSend) throw new NothingToDo();
  const { announcements } = await worker.read((api) => api.announcements.list());
  const when = random.pick(["now", "later"] as const);
  // Cuts the UTC time to 16 characters, which drops seconds and zone. The rest is taken as local
  // time, and two days ahead remain in the future in every time zone.
  const scheduledLocal = new Date(Date.now() + TWO_DAYS_MS).toISOString().slice(0, "2031-03-05T06:30".length);
  await sendPlain(worker, {
    use: (onSent) => useCompose({ ...context, announcements, branches: [], onSent }),
    fill: [({ edit }) => edit({ title: mark, body: "The sauna is warm again.", when, scheduledLocal })],
    press: [({ send }) => send()],
    isBusy: ({ busy }) => busy,
    failure: ({ status }) => (status?.tone === "danger" ? status.message : ""),
    trace: { kind: "announcements", where: { title: mark } },
  });
};

export const cancelAnnouncement: Errand = async (worker) => {
  const { announcements } = await worker.read((api) => api.announcements.list());
  const announcement = pickOne(
    worker,
    announcements.filter(({ status }) => status === "scheduled"),
  );
  await sendPlain(worker, {
    use: (onCancelled) => {
      const list = useAnnouncements(worker.context.businessId);
      // The hook is given no callback here, so its muted status serves as the sign of success. The
      // report is repeated whenever the hook runs while that status stands.
      if (list.status?.tone === "muted") onCancelled();
      return list;
    },
    press: [({ cancel }) => cancel(announcement)],
    isBusy: ({ isCancelling }) => isCancelling,
    // Only the danger tone counts as a failure, since the same status also carries the good news.
    failure: ({ status }) => (status?.tone === "danger" ? status.message : ""),
    trace: { kind: "announcements", where: { id: announcement.id, status: "cancelled" } },
  });
};
