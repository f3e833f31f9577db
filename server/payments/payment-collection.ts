/*
 * Lets an owner choose how the gym collects payments, and lets those with the right to manage them
 * keep the accounts that receive money. Both kinds of record carry a version, which an update must
 * quote and then raises by one, so a change based on an old reading is refused. The right over an
 * account depends on its branch, where null stands for the whole gym. Every write answers with a
 * fresh reading from the store.
 */
import { type GymCall, isOwner } from "@/server/calls/call";
import { family } from "@/server/calls/family";
import { branches } from "@/server/records/gyms";
import { paymentCollection, paymentCollections, type ReceivingAccount, receivingAccounts } from "@/server/records/payments/payment-settings";
import { refuse } from "@/server/store/refusal";
import { holdsAnywhere } from "@/server/team/finance-rights";

export const paymentCollectionFamily = family("paymentCollection", {
  get: { run: collectionAnswer },

  update: {
    allow: isOwner,
    run: (call, { expectedVersion, mode }) => {
      const current = paymentCollection(call.records);
      // Compared before the mode, so a caller with an old reading learns that first, even if the
      // mode they ask for is already set.
      if (expectedVersion !== current.version) refuse(409, "The way of collecting payments was changed since it was read.");
      if (mode === current.mode) refuse(400, "This gym already collects payments this way.");
      // The fixed id means there is one such record, replaced at each change.
      call.records.put(paymentCollections, { id: "current", mode, version: current.version + 1, updatedAt: call.now });
      return { collection: collectionAnswer(call) };
    },
  },
});

function collectionAnswer(call: GymCall) {
  const { id: _, ...collection } = paymentCollection(call.records);
  // The first update takes the version from 0 to 1, and from then on the mode counts as chosen.
  return { ...collection, chosen: collection.version > 0, canEdit: isOwner(call), providerEvidenceRetained: true as const, razorpayAvailable: true };
}

export const receivingAccountsFamily = family("receivingAccounts", {
  list: {
    run: (call) => {
      const branchIds = call.records.all(branches).flatMap(({ id }) => (mayManage(call, id) ? id : []));
      const gymWide = mayManage(call, null);
      // The right at one branch is enough for canEdit; manageScope tells where it holds.
      return { accounts: accountAnswers(call), canEdit: holdsAnywhere(call, MANAGE), manageScope: { gymWide, branchIds } };
    },
  },

  create: {
    allow: (call, { branchId }) => mayManage(call, branchId),
    key: { field: "requestKey", space: "receivingAccounts.create" },
    run: (call, { branchId, kind, label }) => {
      const { records, now, assignment } = call;
      // Null is a valid choice, an account of the whole gym, and has no branch to look up.
      if (branchId !== null) records.need(branches, branchId, "This branch was not found.");
      refuseTakenLabel(call, label);
      const by = assignment.id;
      const account = { id: crypto.randomUUID(), branchId, kind, label, active: true, version: 1 };
      records.put(receivingAccounts, { ...account, createdAt: now, createdBy: by, updatedAt: now, updatedBy: by });
      return { accounts: accountAnswers(call), replayed: false };
    },
  },

  update: {
    // Whoever moves an account must manage both the branch that it leaves and the one that it comes to.
    allow: (call, { id, branchId }) => {
      const account = call.records.get(receivingAccounts, id);
      // With an unknown id there is no branch to ask about, so the right at any branch will do,
      // and run then answers that the account was not found.
      if (!account) return holdsAnywhere(call, MANAGE);
      // An undefined branch means the account stays where it is. Null is a move to the whole gym
      // and needs the right for that.
      return mayManage(call, account.branchId) && (branchId === undefined || mayManage(call, branchId));
    },
    key: { field: "requestKey", space: "receivingAccounts.update" },
    // The key, the reason and the expected version are taken out, so none of them ends up in the
    // stored account through the spread below.
    run: (call, { id, requestKey: _, reason: _reason, expectedVersion, ...changes }) => {
      const { records, now, assignment } = call;
      const account = records.need(receivingAccounts, id, "This receiving account was not found.");
      const changed = { ...account, ...changes };
      if (changed.branchId !== null) records.need(branches, changed.branchId, "This branch was not found.");
      if (expectedVersion !== account.version) refuse(409, "This receiving account was changed since it was read.");
      // The account's own id is passed along, so changing only the case of its label, from "front
      // desk" to "Front Desk", is not refused as taken.
      if (changes.label !== undefined) refuseTakenLabel(call, changes.label, id);
      // The new version is counted from the stored account, after the spread, so the input cannot
      // set it.
      records.put(receivingAccounts, { ...changed, version: account.version + 1, updatedAt: now, updatedBy: assignment.id });
      return { accounts: accountAnswers(call), replayed: false };
    },
  },
});

/**
 * Declared below its uses, which works because they sit in functions that run after the module has
 * loaded.
 */
const MANAGE = "finance.receiving_accounts.manage";

function mayManage({ holds }: GymCall, branchId: string | null): boolean {
  return holds(MANAGE, branchId);
}

/**
 * Everyone who may read the list gets all accounts; only the editable flag differs with the
 * caller's rights.
 */
function accountAnswers(call: GymCall): (ReceivingAccount & { editable: boolean })[] {
  const accounts = call.records.all(receivingAccounts).toReversed();
  return accounts.map((account) => ({ ...account, editable: mayManage(call, account.branchId) }));
}

function refuseTakenLabel({ records }: GymCall, label: string, ownId?: string): void {
  // Labels must differ across the whole gym, whatever their case, and inactive accounts keep
  // theirs taken. On creation ownId is undefined and so excludes no account.
  const taken = records.all(receivingAccounts).some((account) => account.id !== ownId && account.label.toLowerCase() === label.toLowerCase());
  if (taken) refuse(409, "Another receiving account already has this label.");
}
