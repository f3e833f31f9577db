/** What the gym or the other side still owed, or had paid in advance, when the earlier books were closed. */
export const OPENING_BALANCE_KINDS = ["member_due", "supplier_due", "member_advance", "supplier_advance"] as const;

export type OpeningBalanceKind = (typeof OPENING_BALANCE_KINDS)[number];

export const OPENING_BALANCE_PROVENANCE = "Opening balance — from before Tovrek";
