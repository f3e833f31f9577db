/*
 * Draws the form that opens a cash session in a branch, with or without a counted amount. The hook
 * supplies branches, entries and the write; this component shows the fields and passes changes
 * back. Amount and source appear only for a counted opening, and the free text for the source only
 * when none of the presets is chosen.
 */
import type { FormHost } from "@/features/finance/kit/attempt/attempt-form";
import { AttemptForm } from "@/features/finance/kit/attempt/attempt-form";
import { SendButton } from "@/features/finance/kit/attempt/send-button";
import { BranchField } from "@/features/finance/kit/fields/branch-field";
import { FinanceField } from "@/features/finance/kit/fields/finance-field";
import { Choices } from "@/ui/forms/choices";
import { Note } from "@/ui/text/note";
import { OPENING_SOURCES } from "./opening-rules";
import type { CashContext } from "./use-cash-write";
import { useOpenSession } from "./use-open-session";

/**
 * The values are those of the opening entry itself, so a selection can be stored without
 * translation.
 */
const OPENINGS = [
  { value: "unspecified", label: "Unspecified opening" },
  { value: "counted", label: "Counted opening" },
] as const;

/**
 * The empty value stands for a source that is typed. It has to stay empty, because checkOpening
 * falls back on the typed text only when the preset is falsy.
 */
const SOURCES = [...OPENING_SOURCES.map((source) => ({ value: source, label: source })), { value: "", label: "Other…" }] as const;

type OpenSessionFormProps = FormHost & { context: CashContext; currency: string };

export function OpenSessionForm({ context, currency, ...host }: OpenSessionFormProps) {
  const { branches, entries, change, opening, open } = useOpenSession({ context, currency, host });
  // Undefined while the branches have not been read, or when no branch matches the chosen id.
  const branch = branches.data?.find(({ id }) => id === entries.branchId)?.name;
  // An unspecified opening gives the button no sum, even if an amount typed earlier is still in
  // the entries. The amount is raw text, which is parsed only by the check.
  const sum = entries.opening === "counted" ? { amount: entries.amount, currency, branch } : undefined;
  return (
    <AttemptForm {...opening} action="Open session" button={<SendButton label="Open session" sum={sum} onPress={open} />}>
      <BranchField branches={branches} selectedId={entries.branchId} onSelect={(branchId) => change({ branchId })} />
      <Note kind="caption" text={`Currency ${currency}, from the business profile.`} />
      <Choices name="Opening" options={OPENINGS} selected={entries.opening} onSelect={(kind) => change({ opening: kind })} />
      {entries.opening === "counted" ? (
        <>
          <FinanceField
            label={`Counted opening (${currency === "INR" ? "₹" : currency})`}
            keyboard="decimal-pad"
            value={entries.amount}
            onChangeText={(amount) => change({ amount })}
          />
          <Choices ground="panel" name="Counted at" options={SOURCES} selected={entries.preset} onSelect={(preset) => change({ preset })} />
          {entries.preset === "" ? <FinanceField label="Opening source" value={entries.source} onChangeText={(source) => change({ source })} /> : null}
        </>
      ) : null}
    </AttemptForm>
  );
}
