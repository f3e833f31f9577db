import { sharedRecordKind } from "./record-kind";

export type Account = {
  id: string;
  /** In lower case. */
  email: string;
  name: string | null;
  mobileNumber: string | null;
  emailVerified: boolean;
  image: string | null;
  createdAt: string;
  updatedAt: string;
  /** Set once the account made a gym or accepted an invitation. */
  onboardingCompletedAt: string | null;
};

export type Session = {
  id: string;
  token: string;
  userId: string;
  expiresAt: string;
  createdAt: string;
  updatedAt: string;
  ipAddress: string | null;
  userAgent: string | null;
};

export type LegalAcceptance = { id: string; accountId: string; businessId: string | null; acceptedAt: string };

export const accounts = sharedRecordKind<Account>("accounts", { indexes: ["email"] });
export const sessions = sharedRecordKind<Session>("sessions", { indexes: ["token", "userId"] });
export const legalAcceptances = sharedRecordKind<LegalAcceptance>("legalAcceptances", { indexes: ["accountId"] });
