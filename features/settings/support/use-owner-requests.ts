/*
 * Reads a gym's support requests and sends new ones through one shared server call. A failed call
 * throws an object with a status, which is later turned into a sentence for the user. Since a send
 * has no key by which a repeat could be recognised, an unclear outcome is settled by reading the
 * list again and looking for the request there.
 */
import { readFailure } from "@/api/read-failure";
import { staffRest } from "@/api/staff-api";
import { sendUnkeyed } from "@/data/saves/send-attempt";
import { useToldSave } from "@/data/saves/use-told-save";
import { ambiguousSaveCopy, lookFirstCopy } from "@/data/saves/write-attempts";
import { useOnlineQuery } from "@/ui/loading/online-query";
import { type OwnerRequest, type OwnerRequestType, ownerRequestBody, ownerRequestFailureCopy, ownerRequestSentCopy, readOwnerRequests } from "./owner-requests";

export function useOwnerRequests(businessId: string) {
  return useOnlineQuery(() => loadOwnerRequests(businessId), [businessId]);
}

/** A refusal fails with its status, an answer that is no list with 502. */
async function loadOwnerRequests(businessId: string): Promise<OwnerRequest[]> {
  const answer = await askServer(businessId, "");
  // A body that is not JSON becomes null and ends as 502, like any other answer that is no list.
  // An empty list is valid and passes.
  const requests = readOwnerRequests(await answer.json().catch(() => null));
  if (!requests) throw { status: 502 };
  return requests;
}

export type SupportRequestProps = {
  businessId: string;
  /** As read last. */
  requests: readonly OwnerRequest[];
  onSaved: (message: string) => void;
};

/**
 * The note as typed; it is trimmed and cut only when the body is built.
 */
export type SupportDraft = { requestType: OwnerRequestType; note: string };

/** Without a request key: whatever is sent again is another request. So one without an answer is looked for first. */
export function useSupportRequest({ businessId, requests, onSaved }: SupportRequestProps, draft: SupportDraft) {
  const { busy, status, run } = useToldSave<readonly OwnerRequest[]>({ title: "New request to Tovrek support", facts: requests, draft, onSaved });
  const ask = () => {
    const { path, body } = ownerRequestBody(draft);
    // Built from the same body that isThere compares with, so the search uses the note as sent: "
    // hi " is looked for as "hi".
    return sendUnkeyed(() => askServer(businessId, path, body), {
      saved: () => ownerRequestSentCopy,
      refused: failureCopy,
      unclear: failureCopy,
      // Counts the matches, because an identical earlier request matches too. A saved request
      // without a note counts as one with an empty note.
      isThere: (newest: readonly OwnerRequest[]) =>
        newest.filter(({ requestType, note = "" }) => requestType === draft.requestType && note === body.note).length,
    });
  };
  const send = () => run(ask, { look: () => loadOwnerRequests(businessId), typed: draft.note.trim() });
  return { busy, status, send };
}

function failureCopy(error: unknown): string {
  const { kind } = readFailure(error);
  // Only a missing answer leaves the outcome open and asks the user to look first; other failures
  // get the plain refusal sentences.
  return kind === "no-answer" ? lookFirstCopy(ambiguousSaveCopy) : ownerRequestFailureCopy(kind);
}

/** A refusal fails with its status. Without a body it reads. */
async function askServer(businessId: string, path: string, body?: object): Promise<Response> {
  const request = body && { method: "POST", headers: { "content-type": "application/json" }, body: JSON.stringify(body) };
  // The id is encoded so that a slash in it cannot split the address; `path` is added as it is,
  // either empty or "/unblock".
  const answer = await staffRest(`/api/v1/businesses/${encodeURIComponent(businessId)}/owner-requests${path}`, request);
  // An error status does not make the call fail by itself, so it is thrown here for both reading
  // and sending.
  if (!answer.ok) throw { status: answer.status };
  return answer;
}
