import { OPENING_BALANCE_PROVENANCE } from "@/contracts/payments/opening-balance-kinds";
import { isOwner } from "@/server/calls/call";
import { family } from "@/server/calls/family";
import type { SampleGymSeed } from "@/server/calls/gym-seed";
import { branches } from "@/server/records/gyms";
import { members } from "@/server/records/members/members";
import { effectiveBalance, type OpeningBalance, openingBalances } from "@/server/records/payments/opening-balances";
import { businessDateAt } from "@/server/store/business-dates";
import type { Records } from "@/server/store/records";
import { refuse } from "@/server/store/refusal";
import { sumOf } from "@/server/store/sums";

export const openingBalancesFamily = family(
  "openingBalances",
  {
    list: {
      allow: isOwner,
      run: ({ records, today }) => {
        const balances = records.all(openingBalances).toReversed();
        return { items: balances.map((balance) => balanceAnswer(records, balance)), businessDate: today, totals: totals(balances) };
      },
    },

    create: {
      allow: isOwner,
      key: { field: "requestKey", space: "openingBalances.create" },
      run: ({ records, gym, now, assignment }, { requestKey: _, ...balance }) => {
        records.need(branches, balance.branchId, "This branch was not found.");
        if (balance.party.type === "member") records.need(members, balance.party.memberId, "This member was not found.");
        if (balance.currency !== gym.currency) refuse(400, `This gym works in ${gym.currency}.`);
        const recorded = { ...balance, id: crypto.randomUUID(), corrections: [], createdAt: now, createdBy: assignment.id };
        return { item: balanceAnswer(records, records.put(openingBalances, recorded)), replayed: false };
      },
    },

    correct: {
      allow: isOwner,
      key: { field: "requestKey", space: "openingBalances.correct" },
      run: ({ records, now, assignment }, input) => {
        const balance = records.need(openingBalances, input.openingBalanceId, "This opening balance was not found.");
        const last = balance.corrections.at(-1);
        if (input.expectedVersion !== (last?.version ?? 0)) refuse(409, "This opening balance was corrected since it was read.");
        if (last?.action === "void") refuse(409, "This opening balance is voided.");
        const correction = {
          version: input.expectedVersion + 1,
          action: input.action,
          previousAmountMinor: effectiveBalance(balance),
          correctedAmountMinor: "amountMinor" in input ? input.amountMinor : null,
          reason: input.reason,
          evidenceReference: "evidenceReference" in input ? input.evidenceReference : null,
          createdBy: assignment.id,
          createdAt: now,
        };
        records.put(openingBalances, { ...balance, corrections: [...balance.corrections, correction] });
        return { correction, replayed: false };
      },
    },
  },
  { seedSampleGym: seedOpeningBalances },
);

function balanceAnswer(records: Records, balance: OpeningBalance) {
  const { branchId, party, corrections, ...fields } = balance;
  const effectiveAmountMinor = effectiveBalance(balance);
  return {
    ...fields,
    branch: { id: branchId, name: records.get(branches, branchId)?.name ?? "Unknown branch" },
    party: party.type === "member" ? memberParty(records, party.memberId) : { ...party, id: null, memberNumber: null },
    effectiveAmountMinor,
    status: effectiveAmountMinor === 0 ? ("voided" as const) : ("active" as const),
    corrections: [...corrections],
    provenance: OPENING_BALANCE_PROVENANCE as typeof OPENING_BALANCE_PROVENANCE,
  };
}

function memberParty(records: Records, id: string) {
  const member = records.get(members, id);
  return { type: "member" as const, id, name: member?.displayName ?? "Unknown member", memberNumber: member?.memberNumber ?? "-" };
}

/** One total for each kind and currency that has a balance in force; amounts of different kinds are never added up. */
function totals(balances: readonly OpeningBalance[]) {
  const inForce = balances.filter((balance) => effectiveBalance(balance) > 0);
  return [...Map.groupBy(inForce, ({ kind, currency }) => `${kind}/${currency}`).values()].map((group) => {
    const { kind, currency } = group[0] as OpeningBalance;
    return { kind, currency, amountMinor: sumOf(group, effectiveBalance), count: group.length };
  });
}

/** What the gym's earlier book still held when its first members were entered here. */
function seedOpeningBalances({ records, random, gym, owner, branches: { main } }: SampleGymSeed): void {
  const [first, second] = records.all(members);
  if (!first || !second) return;
  const { createdAt } = second;
  const cutoverDate = businessDateAt(createdAt, gym.timezone);
  const book = { branchId: main.id, currency: gym.currency, cutoverDate, createdAt, createdBy: owner.id };
  const carry = (balance: Pick<OpeningBalance, "kind" | "party" | "amountMinor" | "reference"> & Partial<OpeningBalance>) =>
    records.put(openingBalances, { id: random.id(), ...book, corrections: [], ...balance });
  carry({ kind: "member_advance", party: { type: "member", memberId: second.id }, amountMinor: 50_000, reference: "Ledger page 12" });
  carry({ kind: "supplier_due", party: { type: "supplier", name: "Periyar Water Cans" }, amountMinor: 124_000, reference: "Bills of the last month" });
  carry({
    kind: "member_due",
    party: { type: "member", memberId: first.id },
    amountMinor: 90_000,
    reference: "Ledger page 7",
    corrections: [
      {
        version: 1,
        action: "replace",
        previousAmountMinor: 90_000,
        correctedAmountMinor: 60_000,
        reason: "Half of the month was paid in cash",
        evidenceReference: "Receipt book, number 88",
        createdBy: owner.id,
        createdAt,
      },
    ],
  });
}
