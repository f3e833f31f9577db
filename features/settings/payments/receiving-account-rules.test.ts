/*
 * Pins when a receiving account draft may be saved and what is then sent. Edits are built from one
 * stored account and checked against it; a new account is checked against null.
 */
import { emptyReceivingAccountDraft, type ReceivingAccountDraft, receivingAccountDraftFrom, validateReceivingAccountDraft } from "./receiving-account-rules";

const current = { kind: "bank" as const, label: "Main", branchId: null, active: true };
/**
 * Without fields this equals the stored account, so each case differs from it in just what it
 * names.
 */
const change = (fields: Partial<ReceivingAccountDraft>) => ({ ...receivingAccountDraftFrom(current), ...fields });
const LABEL = { label: "Enter a label of 1 to 120 characters." };
const SAME = { label: "Change at least one field before saving." };

// The accepted label is 122 characters as typed and 120 once trimmed, the longest allowed. " Main
// " trims back to the stored label, so with a note added it still counts as unchanged.
test.each([
  { rule: "a new account needs a label", draft: emptyReceivingAccountDraft(), of: null, errors: LABEL },
  { rule: "blanks around a label do not count", draft: { ...emptyReceivingAccountDraft(), label: ` ${"l".repeat(120)} ` }, of: null, errors: null },
  { rule: "a label of 121 characters is too long", draft: change({ label: "l".repeat(121) }), of: current, errors: LABEL },
  { rule: "a note alone is no change", draft: change({ label: " Main ", reason: "Because" }), of: current, errors: SAME },
  { rule: "the active flag is one", draft: change({ active: false }), of: current, errors: null },
  {
    rule: "a long note is refused",
    draft: change({ active: false, reason: "r".repeat(501) }),
    of: current,
    errors: { reason: "Keep the note within 500 characters." },
  },
])("$rule", ({ draft, of, errors }) => {
  const check = validateReceivingAccountDraft(draft, of);
  expect(check.ok ? null : check.errors).toEqual(errors);
});

test("what is sent is trimmed, and an empty note is left out", () => {
  // The new label and branch make this a real change; otherwise the check would answer with an
  // error and no payload.
  const sent = (reason: string) => validateReceivingAccountDraft(change({ label: " Second ", branchId: "b", reason }), current);
  expect(sent(" ")).toEqual({ ok: true, payload: { kind: "bank", label: "Second", branchId: "b" } });
  // The order names the attempt.
  expect(JSON.stringify(sent(" New "))).toBe('{"ok":true,"payload":{"kind":"bank","label":"Second","branchId":"b","reason":"New"}}');
});
