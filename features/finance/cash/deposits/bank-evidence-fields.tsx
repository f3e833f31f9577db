/*
 * Draws the inputs that describe the proof of a bank credit. It keeps no state: each input shows
 * its value from entries and reports its own new value through change.
 */
import { FinanceField } from "@/features/finance/kit/fields/finance-field";
import { Choices } from "@/ui/forms/choices";
import type { BankEvidence } from "./deposit-rules";

/**
 * The const assertion keeps the values as literals, so a selection fits evidenceKind without a
 * cast.
 */
const EVIDENCE = [
  { value: "citation", label: "Bank citation" },
  { value: "uploaded_record", label: "Uploaded record" },
] as const;

type BankEvidenceFieldsProps = {
  entries: BankEvidence;
  /**
   * Receives one changed field at a time, so the owner of the draft must keep the others.
   */
  change: (part: Partial<BankEvidence>) => void;
  /** Ends the labels of the references where they stand a second time on the card. */
  purpose?: string;
};

/**
 * The purpose is joined on directly and must bring its own leading space: " (late)" gives "Bank
 * account reference (late)".
 */
export function BankEvidenceFields({ entries, change, purpose = "" }: BankEvidenceFieldsProps) {
  return (
    <>
      <FinanceField
        label={`Bank account reference${purpose}`}
        isReference
        value={entries.accountReference}
        onChangeText={(accountReference) => change({ accountReference })}
      />
      <FinanceField
        label={`Bank transaction reference${purpose}`}
        isReference
        value={entries.bankReference}
        onChangeText={(bankReference) => change({ bankReference })}
      />
      <Choices
        ground="panel"
        name="Kind of evidence"
        options={EVIDENCE}
        selected={entries.evidenceKind}
        onSelect={(evidenceKind) => change({ evidenceKind })}
      />
      <FinanceField
        label="Independent evidence citation (not the reason)"
        placeholder="Statement line or upload reference"
        isReference
        value={entries.citation}
        onChangeText={(citation) => change({ citation })}
      />
    </>
  );
}
