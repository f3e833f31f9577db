/*
 * Holds the chosen range, branch and currency of the supplier summary and reads the summary for
 * them. Dates left null are worked out anew from the business's today on each render, while
 * written ones stay as typed. The resulting values are both returned for the controls and used as
 * the query's inputs, so what is shown is what was asked for.
 */
import { useState } from "react";
import type { CurrencyCode } from "@/contracts/fields/currency-codes";
import { DATE_PATTERN } from "@/contracts/fields/typed-texts";
import { requireBusinessApi } from "@/features/finance/kit/business-api";
import { reportPresets } from "@/features/finance/kit/figures/report-days";
import { useAllBranches } from "@/features/finance/suppliers/use-supplier-lists";
import type { SupplierSection } from "@/features/finance/suppliers/use-suppliers-section";
import { useBusinessToday } from "@/features/frame/use-business-today";
import { useOnlineQuery } from "@/ui/loading/online-query";
import { useScreenRefreshSlot } from "@/ui/loading/screen-refresh";

type SummaryScope = {
  /** Null while they follow the gym's calendar: from the first of the month to today. */
  from: string | null;
  to: string | null;
  branchId: string | null;
  currency: CurrencyCode | null;
};

const WHOLE_MONTH: SummaryScope = { from: null, to: null, branchId: null, currency: null };

const isWrittenDate = (text: string) => DATE_PATTERN.test(text);

export function useSupplierSummary({ context: { businessId }, timeZone }: SupplierSection) {
  const [scope, setScope] = useState(WHOLE_MONTH);
  const today = useBusinessToday(timeZone ?? "UTC");
  // The slice keeps the year, the month and the second hyphen: "2026-11-19" gives "2026-11-", and
  // so "2026-11-01". Only null falls back, so an emptied field stays empty.
  const from = scope.from ?? `${today.slice(0, 8)}01`;
  const to = scope.to ?? today;
  const { branchId, currency } = scope;
  const branches = useAllBranches(businessId);
  // Text that fails the pattern answers null without a request, so half-typed dates never reach
  // the service.
  const summary = useOnlineQuery(
    () => (isWrittenDate(from) && isWrittenDate(to) ? requireBusinessApi(businessId).supplierFinance.summary({ from, to, branchId, currency }) : null),
    [businessId, from, to, branchId, currency],
  );
  useScreenRefreshSlot(summary);
  return {
    from,
    to,
    branchId,
    currency,
    // Merges into the latest state, so two changes in a row both hold; passing null for a date
    // makes it follow the calendar again.
    change: (part: Partial<SummaryScope>) => setScope((held) => ({ ...held, ...part })),
    presets: reportPresets(today).filter(({ key }) => key !== "today"),
    branches,
    summary,
  };
}

export type SummaryEntry = ReturnType<typeof useSupplierSummary>;
