/*
 * Lets the user choose the period, branch and currency of the supplier summary. A control sends
 * just the part it changes to the entry, which owns the choice and hands the new values back; the
 * one state kept here is whether the currency sheet is open. Null stands for "no choice" in the
 * entry, and the controls translate it to and from an option of their own.
 */
import { useState } from "react";
import { CURRENCY_CODES } from "@/contracts/fields/currency-codes";
import { FinanceField } from "@/features/finance/kit/fields/finance-field";
import { LinkButton } from "@/features/finance/kit/figures/link-button";
import { RangeChips } from "@/features/finance/kit/figures/range-chips";
import { QueryPanel } from "@/features/finance/kit/records/query-panel";
import { ActionButton } from "@/ui/blocks/action-button";
import { Panel } from "@/ui/blocks/panel";
import { WrapRow } from "@/ui/blocks/wrap-row";
import { Choices } from "@/ui/forms/choices";
import { SideBySide } from "@/ui/forms/date-time-fields";
import { OptionSheet } from "@/ui/forms/option-sheet";
import { ScreenEntries } from "@/ui/forms/screen-entries";
import type { SummaryEntry } from "./use-supplier-summary";

const INFO = [
  "Range and branch apply to spend in this period; obligations, credit and claims are point-in-time.",
  "A range holding more than one currency is never summed: choose a currency to read its totals.",
  "Closed branches keep their past totals.",
] as const;

/**
 * An option that is no currency code. Choosing it therefore finds no match among the codes, and
 * the currency becomes null.
 */
const ANY_CURRENCY = "Any (single currency only)";

export function SummaryRange({ entry }: { entry: SummaryEntry }) {
  // A preset sets both ends of the range in one change, while a typed date changes its own end and
  // leaves the other alone. A null `branchId` selects "All branches", whose empty value turns back
  // into null when picked. Branches with a status other than active stay in the list, marked as
  // closed, so that their past totals can still be read.
  const { from, to, branchId, currency, change, presets, branches, summary } = entry;
  // Picking a currency changes the entry and does not touch this flag; it is lowered when the
  // sheet calls `onClose`.
  const [choosingCurrency, setChoosingCurrency] = useState(false);
  // The refresh button reloads the summary with the choices as they stand.
  return (
    <Panel title="Summary range" info={INFO}>
      <RangeChips presets={presets} range={{ from, to }} onSelect={(preset) => change({ from: preset.from, to: preset.to })} />
      <ScreenEntries value={null}>
        <SideBySide
          first={
            <FinanceField
              label="From (YYYY-MM-DD)"
              dateForm="YYYY-MM-DD"
              hint="Gym time"
              value={from}
              onChangeText={(text) => change({ from: typedEnd(text) })}
            />
          }
          second={
            <FinanceField
              label="Through (YYYY-MM-DD)"
              dateForm="YYYY-MM-DD"
              hint="Gym time"
              value={to}
              onChangeText={(text) => change({ to: typedEnd(text) })}
            />
          }
        />
      </ScreenEntries>
      <QueryPanel query={branches} what="branches" section="Finance">
        {(all) => (
          <Choices
            name="Branch"
            options={[
              { value: "", label: "All branches" },
              ...all.map(({ id, name, status }) => ({ value: id, label: status === "active" ? name : `${name} (closed)` })),
            ]}
            selected={branchId ?? ""}
            onSelect={(chosen) => change({ branchId: chosen || null })}
          />
        )}
      </QueryPanel>
      <WrapRow>
        <ActionButton variant="quiet" label={`Currency: ${currency ?? "Any"}`} onPress={() => setChoosingCurrency(true)} />
        <LinkButton label="Refresh" onPress={summary.reload} />
      </WrapRow>
      <OptionSheet
        visible={choosingCurrency}
        title="Currency"
        options={[ANY_CURRENCY, ...CURRENCY_CODES]}
        selected={currency ?? ANY_CURRENCY}
        onSelect={(option) => change({ currency: CURRENCY_CODES.find((code) => code === option) ?? null })}
        onClose={() => setChoosingCurrency(false)}
      />
    </Panel>
  );
}

/** An emptied end follows the gym's calendar again. */
function typedEnd(text: string): string | null {
  // Blankness is the one thing tested, so a half-typed "2024-0" is passed on as it is and the user
  // can finish it. Three spaces give null, while " 2024-05-01" keeps its leading space. Whether
  // the text is a real date is not decided here.
  return text.trim() ? text : null;
}
