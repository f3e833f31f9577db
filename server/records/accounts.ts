import { sharedRecordKind } from "@/server/store/record-kind";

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

/** A sign-in code that was sent; its value is hashed. */
type SentCode = { id: string; identifier: string; value: string; expiresAt: string; createdAt: string; updatedAt: string };

/** A sign-in with another service that belongs to an account. */
type LinkedSignIn = { id: string; accountId: string; providerId: string; userId: string; createdAt: string; updatedAt: string };

type LegalAcceptance = { id: string; accountId: string; businessId: string | null; acceptedAt: string };

export const accounts = sharedRecordKind<Account>("accounts", { indexes: ["email"] });
export const sessions = sharedRecordKind<Session>("sessions", { indexes: ["token", "userId"] });
export const legalAcceptances = sharedRecordKind<LegalAcceptance>("legalAcceptances", { indexes: ["accountId"] });
export const sentCodes = sharedRecordKind<SentCode>("sentCodes", { indexes: ["identifier"] });
export const linkedSignIns = sharedRecordKind<LinkedSignIn>("linkedSignIns", { indexes: ["userId", "accountId"] });
