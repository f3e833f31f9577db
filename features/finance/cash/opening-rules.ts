/*
 * Checks what was entered to open a cash session and turns it into either a problem or a payload
 * with the rows that describe it. An unspecified opening needs only a branch, whereas a counted
 * one also needs an amount above zero and a source. The preset sources live here too, so that the
 * form and the check share one list.
 */
import type { CurrencyCode } from "@/contracts/fields/currency-codes";
import type { PreparedWrite } from "@/features/finance/kit/attempt/attempt-form";
import { parseRupeesToMinor } from "@/features/finance/kit/fields/parse-rupees";
import { formatMinorCurrency } from "@/ui/text/money-format";
import type { CashCalls } from "./cash-records";

export const OPENING_SOURCES = ["Front desk count", "Safe count", "Previous session handover"] as const;

/**
 * Amount, preset and source may hold leftovers while the opening is unspecified; the check then
 * ignores them.
 */
export type OpeningEntries = {
  branchId: string;
  opening: "unspecified" | "counted";
  amount: string;
  /** Empty for a source that is typed. */
  preset: (typeof OPENING_SOURCES)[number] | "";
  source: string;
};

/**
 * Taken from the parameters of the call itself, so it follows them when they change. The request
 * key is left out, as the check does not supply it.
 */
export type NewSession = Omit<Parameters<CashCalls["open"]>[0], "requestKey">;

export function checkOpening(
  { branchId, opening, amount, preset, source }: OpeningEntries,
  gymCurrency: string,
  branches: readonly { id: string; name: string }[],
): PreparedWrite<NewSession> {
  // Any other code than the gym's own is refused by the server.
  const currency = gymCurrency as CurrencyCode;
  if (!branchId) return { problem: "Choose the branch for this cash session." };
  // Falls back on the id when the branch is not in the list, so the row still has a value. The
  // check itself does not refuse an unknown id.
  const branch = { label: "Branch", value: branches.find(({ id }) => id === branchId)?.name ?? branchId };
  // Must come before the amount is parsed, or an opening without a count would be refused for its
  // empty amount.
  if (opening === "unspecified") {
    return { payload: { branchId, currency, opening: { kind: opening } }, rows: [branch, { label: "Opening", value: `Unspecified · ${currency}` }] };
  }
  const amountMinor = parseRupeesToMinor(amount, currency);
  if (amountMinor === null) return { problem: "Enter the counted opening amount in rupees." };
  // A chosen preset wins over text that was typed earlier. Only an empty preset lets the trimmed
  // text count.
  const from = preset || source.trim();
  if (!from) return { problem: "Name where the counted opening was taken from." };
  return {
    payload: { branchId, currency, opening: { kind: opening, amountMinor, source: from } },
    rows: [branch, { label: "Opening", value: `${formatMinorCurrency(amountMinor, currency)} · ${from}` }],
  };
}
