/*
 * Loads what the announcements tab needs and cancels scheduled announcements. The four reads run
 * together and fail together. A cancel runs through useToldSave, which provides the busy state and
 * the status line, and a successful answer is written into the list already held.
 */
import { gymApi } from "@/api/gym-api";
import { sendUnkeyed } from "@/data/saves/send-attempt";
import { useToldSave } from "@/data/saves/use-told-save";
import { useOnlineQuery } from "@/ui/loading/online-query";
import { type Announcement, cancelFailureCopy } from "./announcement-rules";

/** The gym's announcements, and what a form for a new one chooses from. One cancel at a time. */
export function useAnnouncements(businessId: string) {
  const query = useOnlineQuery(() => readAnnouncements(businessId), [businessId]);
  const { busy, subject, status, run, say, clear } = useToldSave({ title: "Announcements", facts: query.data?.announcements ?? null });

  const cancel = ({ id: announcementId, title }: Announcement) => {
    // Cancelling carries no request key, so after an unclear outcome the list has to tell whether
    // it took place.
    const work = () =>
      sendUnkeyed(async () => gymApi(businessId).announcements.cancel({ announcementId }), {
        saved: () => "Scheduled announcement cancelled.",
        refused: cancelFailureCopy,
        unclear: cancelFailureCopy,
        // Takes the status from the answer and leaves the other announcements as they were.
        amend: ({ status }) =>
          query.amend((held) => ({ ...held, announcements: held.announcements.map((one) => (one.id === announcementId ? { ...one, status } : one)) })),
        // The row must be there and read as cancelled; a row that is merely gone does not count as
        // success.
        isThere: (newest: readonly Announcement[]) => newest.some(({ id, status: state }) => id === announcementId && state === "cancelled"),
      });
    run(work, { subject: announcementId, about: title });
  };

  // The subject names the row whose button says "Cancelling…", while the busy flag disables the
  // buttons of all rows.
  return { query, status, say, clear, cancel, cancellingId: busy ? subject : null, isCancelling: busy };
}

async function readAnnouncements(businessId: string) {
  const { announcements, branches, membershipPlans } = gymApi(businessId);
  // Started at once rather than one after another; if one read fails, the whole query fails and no
  // half-filled screen appears.
  const [list, { canSend }, ownBranches, catalogue] = await Promise.all([
    announcements.list(),
    announcements.access(),
    branches.list(),
    membershipPlans.list(),
  ]);
  const plans = catalogue.plans.map(({ planId, label }) => ({ id: planId, label }));
  return { announcements: list.announcements, canSend, branches: ownBranches, plans };
}
