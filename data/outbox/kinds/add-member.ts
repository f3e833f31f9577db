/*
 * Describes how a new member waits on the phone and is sent later, and builds the save that is
 * queued. One key ties both halves together: it is the id of the queued save, the local row's id
 * is derived from it, and send hands it to the server as the request key. The typed fields are
 * tidied once and then feed both the payload and the members row shown meanwhile.
 */
import { newRequestKey } from "@/api/request-key";
import type { ApiClient } from "@/api/staff-api";
import { typedName } from "@/contracts/fields/typed-texts";
import { type Enqueue, localOptimisticId, rowOf, savedNow } from "@/data/outbox/local-rows";
import type { OfflineKind } from "@/data/outbox/offline-kind";

/** All that the server takes of a new member. */
export type NewMember = Omit<Parameters<ApiClient["members"]["create"]>[0], "requestKey">;

export const addMember: OfflineKind<NewMember> = {
  label: "New member",
  right: "everybody",
  table: "members",
  needs: ["displayName"],
  copy: {
    incomplete: "This member is missing its name. Discard it and add the member again.",
    refused: "The server refused this new member (the number may be taken).",
  },
  answers: "members",
  // The key comes after the spread, so nothing in a stored payload can replace it.
  send: (api, member, { id }) => api.members.create({ ...member, requestKey: id }),
};

export function buildAddMemberEnqueue({ key = newRequestKey("addMember"), ...draft }: NewMember & { key?: string }): Enqueue<"addMember"> {
  // Typed by the keys of NewMember, so a field added there must be handled here before this
  // compiles.
  const typed: Record<keyof NewMember, string | undefined> = {
    displayName: typedName(draft.displayName),
    memberNumber: draft.memberNumber?.trim(),
    phone: draft.phone?.trim(),
    email: draft.email?.trim(),
    homeBranchId: draft.homeBranchId ?? undefined,
  };
  const { displayName = "", memberNumber = "", phone, email, homeBranchId } = typed;
  const id = localOptimisticId(key);
  const member = {
    id,
    memberNumber,
    displayName,
    phone: phone ?? null,
    email: email ?? null,
    homeBranchId: homeBranchId || null,
    status: "active",
    _offline: true,
  };
  // Blank fields are left out of the payload: a phone of two spaces trims to "" and is dropped.
  // Only displayName keeps its place when blank.
  return {
    id: key,
    kind: "addMember",
    payload: Object.fromEntries(Object.entries(typed).filter(([field, value]) => value || field === "displayName")),
    ...savedNow(),
    optimistic: [
      rowOf("members", {
        id,
        display_name: displayName,
        display_name_lower: displayName.toLowerCase(),
        member_number: memberNumber,
        phone: phone ?? "",
        email: email ?? "",
        email_lower: (email ?? "").toLowerCase(),
        status: "active",
        payload: JSON.stringify(member),
      }),
    ],
  };
}
