/*
 * Keeps the balances that a gym brings in at its cutover, for owners only, and corrects them
 * without overwriting the amount first recorded. A correction is added as a new version, and the
 * lists and totals work from the effective amount that results. Creating or correcting a member's
 * advance also starts a settlement of what that member owes. That step reads from the store, so it
 * has to follow the write.
 */
import { OPENING_BALANCE_PROVENANCE } from "@/contracts/payments/opening-balance-kinds";
import { type GymCall, isOwner } from "@/server/calls/call";
import { family } from "@/server/calls/family";
import { branches } from "@/server/records/gyms";
import { members } from "@/server/records/members/member";
import { correctBalance, effectiveBalance, type OpeningBalance, openingBalances } from "@/server/records/payments/opening-balance";
import type { Records } from "@/server/store/records";
import { refuse } from "@/server/store/refusal";
import { sumOf } from "@/server/store/sums";
import { settleFromAdvances } from "./payment-recording";

export const openingBalancesFamily = family("openingBalances", {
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
    run: (call, { requestKey: _, ...balance }) => {
      const { records, gym, now, assignment } = call;
      records.need(branches, balance.branchId, "This branch was not found.");
      if (balance.party.type === "member") records.need(members, balance.party.memberId, "This member was not found.");
      if (balance.currency !== gym.currency) refuse(400, `This gym works in ${gym.currency}.`);
      // An empty list of corrections is what makes a new balance count as version 0.
      const recorded = { ...balance, id: crypto.randomUUID(), corrections: [], createdAt: now, createdBy: assignment.id };
      records.put(openingBalances, recorded);
      // The settlement is handed only the party, so it can find this balance only once it has been
      // stored.
      offerAdvance(call, recorded);
      // The record is read again so that a change made to it while settling shows in the answer.
      return { item: balanceAnswer(records, records.get(openingBalances, recorded.id) ?? recorded), replayed: false };
    },
  },

  correct: {
    allow: isOwner,
    key: { field: "requestKey", space: "openingBalances.correct" },
    run: (call, input) => {
      const { records } = call;
      const balance = records.need(openingBalances, input.openingBalanceId, "This opening balance was not found.");
      const last = balance.corrections.at(-1);
      // An uncorrected balance has version 0. If two owners both read version 1 and one corrects
      // it to 2, the other still sends 1 and gets this refusal instead of overwriting unseen work.
      if (input.expectedVersion !== (last?.version ?? 0)) refuse(409, "This opening balance was corrected since it was read.");
      // A void is final: no later correction, not even a second void, gets past this line.
      if (last?.action === "void") refuse(409, "This opening balance is voided.");
      // Voiding sends no amount, so null goes in its place; missing evidence becomes null in the
      // same way.
      const correction = correctBalance(call, balance, {
        reason: input.reason,
        correctedAmountMinor: "amountMinor" in input ? input.amountMinor : null,
        evidenceReference: "evidenceReference" in input ? input.evidenceReference : null,
      });
      // A correction can change how much advance there is, so it is offered again. The balance
      // read earlier will do, as only its kind and party are used.
      offerAdvance(call, balance);
      return { correction, replayed: false };
    },
  },
});

/** What a member had paid ahead goes to what they owe already. */
function offerAdvance(call: GymCall, { kind, party }: OpeningBalance): void {
  // The test on the party also narrows its type, which is what lets it be passed on as a member.
  if (kind === "member_advance" && party.type === "member") settleFromAdvances(call, party);
}

/**
 * The amount first recorded stays among the fields beside the effective one. A balance of 5000
 * that was voided shows amountMinor 5000, effectiveAmountMinor 0 and the status voided, which is
 * derived from that zero and not stored.
 */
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

/**
 * Uses get and not need, so one member who cannot be found does not make the whole list fail.
 */
function memberParty(records: Records, id: string) {
  const member = records.get(members, id);
  return { type: "member" as const, id, name: member?.displayName ?? "Unknown member", memberNumber: member?.memberNumber ?? "-" };
}

/** One total for each kind and currency that has a balance in force; amounts of different kinds are never added up. */
function totals(balances: readonly OpeningBalance[]) {
  // Voided balances drop out before grouping, so a kind with nothing else has no total at all, not
  // a total of zero.
  const inForce = balances.filter((balance) => effectiveBalance(balance) > 0);
  // Two supplier advances of 5000 and 4000 in INR share one key and give a single total of 9000
  // with a count of 2.
  return [...Map.groupBy(inForce, ({ kind, currency }) => `${kind}/${currency}`).values()].map((group) => {
    // A group exists only because a balance fell into it, so the first element is there, and its
    // kind and currency hold for the whole group.
    const { kind, currency } = group[0] as OpeningBalance;
    return { kind, currency, amountMinor: sumOf(group, effectiveBalance), count: group.length };
  });
}
