import { recordKind } from "@/server/store/record-kind";

/** The registration fields; the base currency is the gym's own. */
export type TaxSettings = {
  id: "current";
  taxRegistrationStatus: "registered" | "unregistered" | "unknown";
  taxRegistrationNumber: string | null;
  taxEnabled: boolean;
  version: number;
  updatedAt: string | null;
};

export type TaxRate = {
  id: string;
  name: string;
  rateBasisPoints: number;
  effectiveFrom: string;
  enabled: boolean;
  version: number;
  createdAt: string;
  createdBy: string;
  updatedAt: string;
  updatedBy: string;
};

export const taxSettings = recordKind<TaxSettings>("taxSettings");
export const taxRates = recordKind<TaxRate>("taxRates");
