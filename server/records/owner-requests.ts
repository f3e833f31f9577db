import { recordKind } from "@/server/store/record-kind";

/** What an owner asks of the people who run the service. */
export type OwnerRequest = {
  id: string;
  requestType: "gym_block" | "gym_unblock";
  submittedAt: string;
  note: string;
  status: "pending" | "used" | "expired" | "withdrawn";
};

export const ownerRequests = recordKind<OwnerRequest>("ownerRequests");
