/*
 * Loads the reclassification requests of one removal, keeps those with the status "pending", and
 * sends a decision about one of them. Approving and rejecting go through the same direct write, so
 * they share one `pending` and one `failure`.
 */
import type { FormHost } from "@/features/finance/kit/attempt/attempt-form";
import { useDirectWrite } from "@/features/finance/kit/attempt/use-direct-write";
import { requireBusinessApi } from "@/features/finance/kit/business-api";
import { useOnlineQuery } from "@/ui/loading/online-query";

/** What was asked about the discrepancies of one removal and waits for a decision. */
export function useReclassificationRequests(businessId: string, removalMovementId: string, host: FormHost) {
  // Called only inside the async functions below, so an error thrown while getting the API becomes
  // a rejected promise and not a failed render.
  const calls = () => requireBusinessApi(businessId).cashSessions;
  const query = useOnlineQuery(
    async () => (await calls().depositReclassificationRequests({ removalMovementId })).requests.filter(({ status }) => status === "pending"),
    [businessId, removalMovementId],
  );
  const { pending, failure, run } = useDirectWrite("Reclassification request", host);
  // The rows carry the shortened id for reading; the server call and the last argument of `run`
  // take the full one.
  const decide = (requestId: string, approved: boolean) =>
    run(
      async () => (approved ? calls().depositDiscrepancyReclassifyApprove({ requestId }) : calls().depositDiscrepancyReclassifyReject({ requestId })),
      [
        { label: "Request", value: requestId.slice(0, 8) },
        { label: "Decision", value: approved ? "Approve" : "Reject" },
      ],
      requestId,
    );
  return {
    query,
    pending,
    failure,
    approve: (requestId: string) => decide(requestId, true),
    reject: (requestId: string) => decide(requestId, false),
  };
}

export type ReclassificationRequests = ReturnType<typeof useReclassificationRequests>;
