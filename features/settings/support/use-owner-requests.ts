import { staffRest } from "@/api/staff-api";
import { ambiguousSaveCopy, withTimeout } from "@/data/saves/write-attempts";
import { failed, useSettingSave } from "@/features/settings/use-setting-save";
import { useOnlineQuery } from "@/ui/loading/online-query";
import { type OwnerRequest, type OwnerRequestType, ownerRequestBody, ownerRequestFailureCopy, ownerRequestSentCopy, readOwnerRequests } from "./owner-requests";

export function useOwnerRequests(businessId: string) {
  return useOnlineQuery(() => loadOwnerRequests(businessId), [businessId]);
}

/** A refusal fails with its status, an answer that is no list with 502. */
async function loadOwnerRequests(businessId: string): Promise<OwnerRequest[]> {
  const answer = await staffRest(pathOf(businessId));
  if (!answer.ok) throw { status: answer.status };
  const requests = readOwnerRequests(await answer.json().catch(() => null));
  if (!requests) throw { status: 502 };
  return requests;
}

/** Without a request key: whatever is sent again is another request. */
export function useSupportRequest({ businessId, onSaved }: { businessId: string; onSaved: (message: string) => void }) {
  const { busy, status, run } = useSettingSave();
  const send = (request: { requestType: OwnerRequestType; note: string }) =>
    run(async () => {
      const { path, body } = ownerRequestBody(request);
      const headers = { "content-type": "application/json" };
      const answer = await withTimeout(staffRest(pathOf(businessId) + path, { method: "POST", headers, body: JSON.stringify(body) })).catch(() => null);
      if (!answer) return failed(ambiguousSaveCopy);
      if (!answer.ok) return failed(ownerRequestFailureCopy(answer.status));
      onSaved(ownerRequestSentCopy);
      return null;
    });
  return { busy, status, send };
}

function pathOf(businessId: string): string {
  return `/api/v1/businesses/${encodeURIComponent(businessId)}/owner-requests`;
}
