/*
 * Changes a gym's stored gateway setup through the real settings hooks: storing keys, switching
 * receipts, rotating the webhook address and removing the keys. An errand first reads the config
 * through openConfig, which also passes requireOwner, and then hands a form, a press and a trace
 * to sendSetting. Storing keys has a hook of its own; the other three share actOnConfig. The
 * traces all point at the one record with id "current".
 */
import { useCredentialsSave, useOnlinePayments } from "@/features/settings/payments/use-online-payments";
import { type Errand, pickOne, requireOwner, type Trace, type Worker } from "./errand";
import { sendSetting } from "./settings";

/** Stores the gym's keys of the payment service, the first ones or others. */
export const saveCredentials: Errand = async (worker) => {
  const { mark } = worker;
  const { businessId, config } = await openConfig(worker);
  // A mark such as "ab 12" gives the secret "ab-12" and a key id ending in "ab12", so what is
  // stored leads back to this errand.
  const secret = mark.replace(" ", "-");
  const keyId = `rzp_test_${mark.replace(" ", "")}`;
  const draft = { mode: "test" as const, keyId, keySecret: secret, webhookSecret: secret };
  const nothing = () => undefined;
  // On a first store the trace also has enabled as false. Where keys stood already, spreading
  // false adds nothing, and the trace leaves enabled out.
  await sendSetting(worker, {
    use: (onSaved) => useCredentialsSave({ businessId, config, onBusyChange: nothing, onAnswer: nothing, onSaved }, draft),
    press: ({ save }) => save(),
    trace: configOf({ keyId, ...(!config.configured && { enabled: false }) }),
  });
};

export const switchReceipts: Errand = async (worker) => {
  // The press and the trace both negate this one reading, so they agree on the value wanted.
  const { enabled } = (await openConfig(worker, true)).config;
  await actOnConfig(worker, ({ recordReceipts }) => recordReceipts(!enabled), configOf({ enabled: !enabled }));
};

export const changeWebhookAddress: Errand = async (worker) => {
  await openConfig(worker, true);
  await actOnConfig(worker, ({ rotateWebhookUrl }) => rotateWebhookUrl(), configOf({}));
};

export const removeCredentials: Errand = async (worker) => {
  await openConfig(worker, true);
  await actOnConfig(worker, ({ removeCredentials }) => removeCredentials(), configOf({ keyId: undefined, enabled: undefined }));
};

const configOf = (sets: Record<string, unknown>): Trace => ({ kind: "gatewayConfigs", where: { id: "current" }, sets });

/**
 * With isNeeded, a config without keys leaves pickOne an empty list; without it the config is
 * passed on as it is, so that first keys can be stored.
 */
async function openConfig(worker: Worker, isNeeded = false) {
  const { businessId } = requireOwner(worker);
  const { config } = await worker.read((api) => api.razorpayConfig.get());
  return { businessId, config: pickOne(worker, config.configured || !isNeeded ? [config] : []) };
}

type OnlinePayments = ReturnType<typeof useOnlinePayments>;

async function actOnConfig(worker: Worker, press: (form: OnlinePayments) => unknown, trace: Trace): Promise<void> {
  await sendSetting(worker, { use: () => useOnlinePayments(worker.context.businessId), press, trace });
}
