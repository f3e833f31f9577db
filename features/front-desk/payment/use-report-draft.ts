/*
 * Holds what staff enter for a payment report and turns it into the input to send and a summary to
 * show. Typed fields, the member and the errors are three separate states, and the errors go by
 * the names that the report builder uses. A change to a field clears the error it belongs to,
 * while completing the draft replaces the whole set. The branch is worked out at each render from
 * the typed choice and the branches given.
 */
import { useState } from "react";
import { defaultBranchChoice } from "@/ui/forms/default-branch-choice";
import { useTypedChoice } from "@/ui/forms/typed-choice";
import { buildPaymentReportInput, type PaymentReportErrors, type PaymentReportInput, paymentReportCurrency } from "./payment-report";
import type { PaymentAttemptSummary } from "./payment-submission";

export type SelectedMember = { id: string; label: string };
export type ReceivingBranch = { id: string; name: string };

export type DraftFields = { branchId: string; amountText: string; method: string; dateText: string; timeText: string; referenceText: string };

/**
 * Date and time are joined into one text before they are checked, so a change to either clears the
 * same error. The method has no entry, and changing it leaves the errors as they are.
 */
const ERROR_OF: Partial<Record<keyof DraftFields, keyof PaymentReportErrors>> = {
  branchId: "branch",
  amountText: "amount",
  dateText: "reportedMoneyAt",
  timeText: "reportedMoneyAt",
  referenceText: "reference",
};

type CompleteReport = { ok: true; input: PaymentReportInput; summary: PaymentAttemptSummary } | { ok: false; errors: PaymentReportErrors };

type DraftFacts = { branches: readonly ReceivingBranch[]; timezone: string; initialMember: SelectedMember | null };

/** What staff have typed and chosen; it outlives every panel that stands in place of the form. */
export function useReportDraft({ branches, timezone, initialMember }: DraftFacts) {
  const memberChoice = useTypedChoice(initialMember);
  const member = memberChoice.chosen;
  const [typed, setTyped] = useState(NOTHING_TYPED);
  // The default is not written back into the state. When the branches change while the form is
  // open, the choice is worked out again from what was typed.
  const fields = { ...typed, branchId: defaultBranchChoice(branches, typed.branchId) };
  const [errors, setErrors] = useState<PaymentReportErrors>({});
  // Builds on the latest errors, so two calls in a row both count. An undefined message clears the
  // field.
  const setError = (field: keyof PaymentReportErrors, error: string | undefined) => setErrors((known) => ({ ...known, [field]: error }));

  return {
    memberChoice,
    member,
    fields,
    errors,
    setMemberError: (error: string | undefined) => setError("member", error),
    // Dropping the member with null leaves a member error standing; only a real choice clears it.
    selectMember(selected: SelectedMember | null) {
      memberChoice.choose(selected);
      if (selected) setError("member", undefined);
    },
    change(field: keyof DraftFields, value: string) {
      setTyped((known) => ({ ...known, [field]: value }));
      const error = ERROR_OF[field];
      if (error) setError(error, undefined);
    },
    /** The report as it would be sent. Its errors show from now on. */
    complete(): CompleteReport {
      const built = buildPaymentReportInput(
        {
          memberId: member?.id ?? "",
          receivingBranchId: fields.branchId,
          amountText: fields.amountText,
          currency: paymentReportCurrency,
          method: fields.method,
          reportedMoneyAtText: moneyTimeText(fields),
          referenceText: fields.referenceText,
        },
        timezone,
      );
      // Replaces the whole set, so an error from an earlier attempt does not linger beside the new
      // ones.
      setErrors(built.ok ? {} : built.errors);
      if (!built.ok) return built;
      // The summary takes its money from the built input and not from the typed text, so staff are
      // shown the amount that is sent.
      const { amountMinor, currency, method } = built.input;
      const branchName = branches.find(({ id }) => id === fields.branchId)?.name ?? "";
      return { ok: true, input: built.input, summary: { memberLabel: member?.label ?? "", branchName, amountMinor, currency, method } };
    },
    // Goes back to the member the form was given, which need not be none.
    reset() {
      memberChoice.choose(initialMember);
      setTyped(NOTHING_TYPED);
      setErrors({});
    },
  };
}

/** Without a choice the branch is the only one. */
const NOTHING_TYPED: DraftFields = { branchId: "", amountText: "", method: "cash", dateText: "", timeText: "", referenceText: "" };

/**
 * "2026-11-19" and "09:00" become "2026-11-19 09:00"; a date alone stays as it is, and blanks in
 * both give an empty text.
 */
function moneyTimeText({ dateText, timeText }: DraftFields): string {
  const [date, time] = [dateText.trim(), timeText.trim()];
  return time ? `${date} ${time}` : date;
}
