import { useState } from "react";
import { gymApi } from "@/api/gym-api";
import { useSave } from "@/data/saves/use-save";
import { withTimeout } from "@/data/saves/write-attempts";
import type { Outcome } from "@/features/staff-tools/outcome-line";
import { useOnlineQuery } from "@/ui/loading/online-query";
import { cancelFailureCopy } from "./announcement-rules";

/** The gym's announcements, and what a form for a new one chooses from. One cancel at a time. */
export function useAnnouncements(businessId: string) {
  const query = useOnlineQuery(() => readAnnouncements(businessId), [businessId]);
  const [message, setMessage] = useState<Outcome | null>(null);
  const [cancellingId, setCancellingId] = useState<string | null>(null);
  const { busy, save } = useSave();

  function cancel(announcementId: string): void {
    save(async () => {
      setCancellingId(announcementId);
      setMessage(null);
      try {
        await withTimeout(gymApi(businessId).announcements.cancel({ announcementId }));
        say("Scheduled announcement cancelled.");
      } catch (error) {
        setMessage({ text: cancelFailureCopy(error), failed: true });
      } finally {
        setCancellingId(null);
        // Also after a failure, whose text sends staff to the list.
        query.reload();
      }
    });
  }

  function say(text: string): void {
    setMessage({ text, failed: false });
  }

  return { query, message, say, clearMessage: () => setMessage(null), cancel, cancellingId, isCancelling: busy };
}

async function readAnnouncements(businessId: string) {
  const { announcements, branches, membershipPlans } = gymApi(businessId);
  const [list, { canSend }, ownBranches, catalogue] = await Promise.all([
    announcements.list(),
    announcements.access(),
    branches.list(),
    membershipPlans.list(),
  ]);
  const plans = catalogue.plans.map(({ planId, label }) => ({ id: planId, label }));
  return { announcements: list.announcements, canSend, branches: ownBranches, plans };
}
