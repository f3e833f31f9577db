/*
 * Saves receiving accounts in three ways: deactivating from the list, creating, and updating from
 * a form. Each builds an attempt for `sendAttempt` and hands it to the `run` of its own
 * `useToldSave`, which yields the busy flag and the status. The server answers with the account
 * list, which `amend` puts into the held data. Changes to an existing account carry the version
 * they were based on, while a new account has none to carry.
 */
import { readFailure } from "@/api/read-failure";
import { hasValues } from "@/data/saves/has-values";
import { sendAttempt } from "@/data/saves/send-attempt";
import { useToldSave } from "@/data/saves/use-told-save";
import type { PanelOwner, ReceivingAccount } from "@/features/settings/setting-reads";
import { type ReceivingAccountDraft, type ReceivingAccountPayload, receivingAccountFailureCopy } from "./receiving-account-rules";

type Accounts = readonly ReceivingAccount[];

const PREFIX = "receiving-account";
const refused = (error: unknown) => receivingAccountFailureCopy(readFailure(error).kind);

export type AccountsProps = PanelOwner<"receivingAccounts"> & {
  /** As read last. */
  accounts: Accounts;
};

/** What can be done from the list. `deactivatingId` names the account whose row is waiting. */
export function useDeactivation({ accounts, amend, ...owner }: AccountsProps) {
  const { busy, subject, status, run, say, clear } = useToldSave({ title: "Receiving accounts", facts: accounts });
  // The id and version come from the row as it was pressed, so the request is tied to the state
  // which the person saw there.
  const deactivate = ({ id, version, label }: ReceivingAccount) => {
    const work = () =>
      sendAttempt({
        ...owner,
        command: "receiving-account-deactivate",
        entity: `${id}:${version}`,
        prefix: PREFIX,
        // The payload has no other field of the account: only `active` changes, with a fixed
        // reason in place of a typed one.
        build: (requestKey) => ({ id, expectedVersion: version, active: false, reason: "Deactivated from the staff app", requestKey }),
        send: (api, payload) => api.receivingAccounts.update(payload),
        saved: () => `${label} deactivated.`,
        refused,
        // Replaces the list as a whole and keeps whatever else is held beside it.
        amend: (answer) => amend((held) => ({ ...held, accounts: answer.accounts })),
        // The account must still be listed and be inactive. A list from which it is absent does
        // not count as deactivated.
        isThere: (newest: Accounts) => newest.some((account) => account.id === id && !account.active),
      });
    // The id is the subject, which comes back from the hook to mark the waiting row, and the label
    // is what the save is about.
    run(work, { subject: id, about: label });
  };
  // The subject counts only while a save runs; otherwise the id is null and no row is shown as
  // waiting.
  return { busy, status, say, clear, deactivate, deactivatingId: busy ? subject : null };
}

export type AccountSaveProps = AccountsProps & {
  /** The account as it was when its form was opened; null for a new one. */
  current: ReceivingAccount | null;
  onBusyChange: (busy: boolean) => void;
  onSaved: (message: string) => void;
};

export function useReceivingAccountSave({ accounts, amend, current, onBusyChange, onSaved, ...owner }: AccountSaveProps, draft: ReceivingAccountDraft) {
  const { busy, status, run } = useToldSave({
    title: current ? "Receiving account" : "New receiving account",
    about: draft.label,
    facts: accounts,
    draft,
    typed: draft.reason,
    onBusyChange,
    onSaved,
  });
  // With no id or version to name the write by, the fields themselves serve as the entity, so
  // other values make another entity.
  const create = (fields: ReceivingAccountPayload) =>
    run(() =>
      sendAttempt({
        ...owner,
        command: "receiving-account-create",
        entity: JSON.stringify(fields),
        prefix: PREFIX,
        build: (requestKey) => ({ ...fields, requestKey }),
        send: (api, payload) => api.receivingAccounts.create(payload),
        saved: () => "Receiving account added.",
        refused,
        amend: (answer) => amend((held) => ({ ...held, accounts: answer.accounts })),
        // Gives a count and not a yes or no, because an account with the same values may already
        // be listed. With one such account there before, the number goes from 1 to 2 once the new
        // one has arrived.
        isThere: (newest: Accounts) => newest.filter((account) => hasValues(account, fields)).length,
      }),
    );
  // The entity joins id, version and fields, so another edit of the same version is a different
  // write.
  const update = ({ id, version }: ReceivingAccount, fields: ReceivingAccountPayload & { active: boolean }) =>
    run(() =>
      sendAttempt({
        ...owner,
        command: "receiving-account-update",
        entity: `${id}:${version}:${JSON.stringify(fields)}`,
        prefix: PREFIX,
        build: (requestKey) => ({ id, expectedVersion: version, ...fields, requestKey }),
        send: (api, payload) => api.receivingAccounts.update(payload),
        saved: () => "Receiving account saved.",
        refused,
        amend: (answer) => amend((held) => ({ ...held, accounts: answer.accounts })),
        // Id and fields must match on one and the same account, `active` included; a match spread
        // over two accounts is not enough.
        isThere: (newest: Accounts) => newest.some((account) => hasValues(account, { id, ...fields })),
      }),
    );
  // `current` decides between the two writes. The draft's `active` goes out with an update only; a
  // create leaves it aside.
  return { busy, status, save: (fields: ReceivingAccountPayload) => (current ? update(current, { ...fields, active: draft.active }) : create(fields)) };
}
