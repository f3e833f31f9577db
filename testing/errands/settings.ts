/*
 * Changes a gym's settings through the hooks of the settings panels: profile, reminders, tax,
 * payments, check-in, trials and requests to support. An errand reads what stands now, derives a
 * new value from it, and describes in its trace the record that should result. sendSetting fits
 * the panels' common shape, a busy flag and a status line, to sendPlain, which fills, presses and
 * notes the outcome. Many errands toggle, so the press and the trace must come from the same
 * reading.
 */
import type { SaveStatus } from "@/data/saves/send-attempt";
import { useCheckinModes } from "@/features/settings/checkin/use-checkin-modes";
import { useTrialSetting } from "@/features/settings/checkin/use-trial-setting";
import { usePaymentCollection } from "@/features/settings/payments/use-payment-collection";
import { useReceivingAccountSave } from "@/features/settings/payments/use-receiving-accounts";
import { useRename, useTimezoneChange } from "@/features/settings/profile/use-profile-saves";
import { useReminderSettings } from "@/features/settings/reminders/use-reminder-settings";
import { useSupportRequest } from "@/features/settings/support/use-owner-requests";
import { emptyTaxRateDraft, taxSettingsDraftFrom } from "@/features/settings/tax/tax-rules";
import { useTaxRateSave, useTaxSettingsSave } from "@/features/settings/tax/use-tax-saves";
import { type Errand, NothingToDo, pickOne, requireOwner, type Trace, type Worker } from "./errand";
import { problemOf, sendPlain } from "./plain-form";

/**
 * The least a hook must return to be sent by sendSetting: busy says when to wait, and status tells
 * how it ended.
 */
type SettingForm = { busy: boolean; status: SaveStatus | null };

type Setting<Form> = { use: (onSaved: () => void) => Form; fill?: ((form: Form) => unknown)[]; press: (form: Form) => unknown; trace: Trace };

/**
 * Success reaches sendPlain in one of two ways: the hook calls onSaved, or its status turns muted.
 * An answer with neither, and with no unclear wording, is noted as refused. The worker's meanwhile
 * runs between fill and press, so a setting may have changed since it was read.
 */
export async function sendSetting<Form extends SettingForm>(worker: Worker, { use, press, ...setting }: Setting<Form>): Promise<void> {
  await sendPlain(worker, {
    ...setting,
    // Runs on each draw of the form, so onSaved can be called repeatedly; it sets a flag and
    // nothing more.
    use: (onSaved) => {
      const form = use(onSaved);
      // A panel itself says that it is done.
      if (form.status?.tone === "muted") onSaved();
      return form;
    },
    press: [press],
    isBusy: ({ busy }) => busy,
    failure: problemOf,
  });
}

const nothing = () => undefined;

/**
 * Gathers what the panels have in common, after requireOwner. Called before the settings are read
 * in the errands that use it, so that check comes first.
 */
function ownerOf(worker: Worker) {
  const { accountId, businessId } = requireOwner(worker);
  return { accountId, businessId, onBusyChange: nothing, amend: nothing };
}

export const renameGym: Errand = async (worker) => {
  const { mark, read } = worker;
  const owner = ownerOf(worker);
  const profile = await read((api) => api.businessProfile.get());
  await sendSetting(worker, {
    use: (onSaved) => useRename({ ...owner, profile, onSaved }),
    press: ({ save }) => save(mark),
    trace: { kind: "gyms", where: { id: owner.businessId }, sets: { name: mark } },
  });
};

export const changeTimezone: Errand = async (worker) => {
  const { random, read } = worker;
  const owner = ownerOf(worker);
  const profile = await read((api) => api.businessProfile.get());
  // Leaves out the zone in force, so that the save is a real change: from "Asia/Dubai" three
  // others remain, and from a zone not listed all four.
  const timezone = random.pick(["Asia/Kolkata", "Asia/Kathmandu", "Asia/Dubai", "Europe/Berlin"].filter((zone) => zone !== profile.timezone));
  await sendSetting(worker, {
    use: (onSaved) => useTimezoneChange({ ...owner, profile, onSaved }),
    press: ({ save }) => save(timezone),
    trace: { kind: "gyms", where: { id: owner.businessId }, sets: { timezone } },
  });
};

export const setReminders: Errand = async (worker) => {
  const { random, read, context } = worker;
  // Turns away reception alone, instead of asking for an owner as ownerOf does.
  if (context.role === "reception") throw new NothingToDo();
  const settings = await read((api) => api.whatsappReminders.getSettings());
  const days = random.between(0, 30);
  // Changes one thing at a time: the days, or one of the two switches turned to the opposite of
  // what was read.
  const sets = random.pick([{ renewalDaysBefore: days }, { enabled: !settings.enabled }, { paymentReminders: !settings.paymentReminders }]);
  // Parts the days from the switches, because the form takes them as text under another name. The
  // leading undefined gives the field to the variants that lack it.
  const { renewalDaysBefore, ...switches } = { renewalDaysBefore: undefined, ...sets };
  // For 7 days the form gets days "7" while the trace keeps the number 7. The test against
  // undefined lets 0 through as "0", which a plain truth test would drop.
  await sendSetting(worker, {
    use: () => useReminderSettings({ businessId: context.businessId, settings, amend: nothing }),
    fill: [({ change }) => change({ ...switches, ...(renewalDaysBefore !== undefined && { days: String(renewalDaysBefore) }) })],
    press: ({ save }) => save(),
    trace: { kind: "reminderSettings", where: { id: "current" }, sets },
  });
};

export const registerForTax: Errand = async (worker) => {
  const { mark, read } = worker;
  const owner = ownerOf(worker);
  const settings = await read((api) => api.taxSettings.get());
  const draft = taxSettingsDraftFrom(settings);
  // Currency and the tax switch are sent back as they were read, so that the registration is what
  // changes. The version read with them goes to the hook.
  const { baseCurrency, taxEnabled, version } = settings;
  // "ab 12" becomes "AB12". The trace uses this same text and not the mark, since this is what is
  // sent.
  const taxRegistrationNumber = mark.replace(" ", "").toUpperCase();
  await sendSetting(worker, {
    use: (onSaved) => useTaxSettingsSave({ ...owner, settings, onSaved }, draft, version),
    press: ({ save }) => save({ baseCurrency, taxEnabled, taxRegistrationStatus: "registered", taxRegistrationNumber }),
    trace: { kind: "taxSettings", where: { id: "current" }, sets: { taxRegistrationNumber } },
  });
};

export const saveTaxRate: Errand = async (worker) => {
  const { random, mark, read } = worker;
  const owner = ownerOf(worker);
  const settings = await read((api) => api.taxSettings.get());
  // Null makes a new rate, otherwise an existing one is changed.
  const rate = random.chance(0.5) ? random.pick(settings.rates) : null;
  // In basis points, a hundredth of a percent: 1250 is 12.5 percent, and the bounds are 0.01 and
  // 99.99 percent.
  const rateBasisPoints = random.between(1, 9999);
  const draft = emptyTaxRateDraft("2031-03-01");
  // An existing rate keeps its name, date and switch, so just the points differ, and it is traced
  // by id. A new one has no id yet and is traced by the mark as its name.
  const { name, effectiveFrom, enabled } = rate ?? { name: mark, effectiveFrom: "2031-03-01", enabled: true };
  await sendSetting(worker, {
    use: (onSaved) => useTaxRateSave({ ...owner, settings, rate, onSaved }, draft),
    press: ({ save }) => save({ name, rateBasisPoints, effectiveFrom, enabled }),
    trace: rate ? { kind: "taxRates", where: { id: rate.id }, sets: { rateBasisPoints } } : { kind: "taxRates", where: { name: mark } },
  });
};

export const switchPaymentWay: Errand = async (worker) => {
  const owner = ownerOf(worker);
  const collection = await worker.read((api) => api.paymentCollection.get());
  // The state wanted, not the present one: any mode other than "razorpay" gives true, and the
  // trace then expects "razorpay".
  const isOn = collection.mode !== "razorpay";
  await sendSetting(worker, {
    use: () => usePaymentCollection({ ...owner, collection }),
    press: ({ switchRazorpay }) => switchRazorpay(isOn),
    trace: { kind: "paymentCollections", where: { id: "current" }, sets: { mode: isOn ? "razorpay" : "manual_upi" } },
  });
};

export const saveReceivingAccount: Errand = async (worker) => {
  const { random, mark, read } = worker;
  const owner = ownerOf(worker);
  const { accounts } = await read((api) => api.receivingAccounts.list());
  const current = random.chance(0.5) ? random.pick(accounts) : null;
  // An active account is switched off and an inactive one on. Without a current account this is
  // !undefined, so a new one starts active.
  const active = !current?.active;
  const { kind, label, branchId } = current ?? { kind: "bank" as const, label: mark, branchId: null };
  // The new active state travels in this draft; the save call below passes just kind, label and
  // branch.
  const draft = { kind, label, branchId, active, reason: "" };
  await sendSetting(worker, {
    use: (onSaved) => useReceivingAccountSave({ ...owner, accounts, current, onSaved }, draft),
    press: ({ save }) => save({ kind, label, branchId }),
    trace: current ? { kind: "receivingAccounts", where: { id: current.id }, sets: { active } } : { kind: "receivingAccounts", where: { label: mark } },
  });
};

export const setCheckinMode: Errand = async (worker) => {
  const { branches } = await worker.read((api) => api.branchCheckinSettings.list());
  // Asks for no owner: the branches this worker may manage decide who can do it.
  const branch = pickOne(
    worker,
    branches.filter(({ canManage }) => canManage),
  );
  // Toggles between the two modes; whatever is not "automatic" becomes "automatic".
  const mode = branch.mode === "automatic" ? "staff_confirmed" : "automatic";
  await sendSetting(worker, {
    use: () => useCheckinModes({ ...worker.context, branches, amend: nothing }),
    fill: [({ choose }) => choose(branch, mode)],
    press: ({ saveBranch }) => saveBranch(branch),
    trace: { kind: "branches", where: { id: branch.branchId }, sets: { checkinMode: mode } },
  });
};

export const setAllCheckinModes: Errand = async (worker) => {
  const owner = ownerOf(worker);
  const { branches } = await worker.read((api) => api.branchCheckinSettings.list());
  const checkinMode = worker.random.pick(["automatic", "staff_confirmed"] as const);
  // One trace for each branch, all with the same mode, which some of them may have already.
  const changes = branches.map(({ branchId: id }): Trace => ({ kind: "branches", where: { id }, sets: { checkinMode } }));
  // A single press changes all branches, so their traces are nested into one. For branches A, B
  // and C the fold gives C with B with A; a lone branch stays as it is.
  await sendSetting(worker, {
    use: () => useCheckinModes({ ...owner, branches }),
    press: ({ saveAll }) => saveAll(checkinMode),
    trace: changes.reduce((others, change) => ({ ...change, with: others })),
  });
};

export const switchTrials: Errand = async (worker) => {
  const owner = ownerOf(worker);
  const settings = await worker.read((api) => api.memberTrialSettings.get());
  // The panel opens on the value read, and one toggle turns it over, which is why the trace has
  // the opposite of that reading.
  await sendSetting(worker, {
    use: () => useTrialSetting({ ...owner, settings }),
    fill: [({ toggle }) => toggle()],
    press: ({ save }) => save(),
    trace: { kind: "gyms", where: { id: owner.businessId }, sets: { memberTrialsEnabled: !settings.memberTrialsEnabled } },
  });
};

export const askSupport: Errand = async (worker) => {
  const { businessId } = ownerOf(worker);
  const draft = { requestType: worker.random.pick(["gym_block", "gym_unblock"] as const), note: worker.mark };
  await sendSetting(worker, {
    // Starts with an empty list of earlier requests instead of reading them. The trace goes by the
    // note, which holds the mark, and leaves the request type open.
    use: (onSaved) => useSupportRequest({ businessId, requests: [], onSaved }, draft),
    press: ({ send }) => send(),
    trace: { kind: "ownerRequests", where: { note: worker.mark } },
  });
};
