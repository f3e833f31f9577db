import { readStatus, type SettingsOwner, saveSetting } from "@/features/settings/save-setting";
import type { PaymentCollection } from "@/features/settings/setting-reads";
import { failed, succeeded, useSettingSave } from "@/features/settings/use-setting-save";
import { paymentCollectionFailureCopy, paymentCollectionSavedCopy, razorpaySwitchMode } from "./payment-way-rules";

export type PaymentWaysPanelProps = SettingsOwner & {
  collection: PaymentCollection;
  /** Reads the mode again, also after somebody else changed it. */
  onSaved: () => void;
};

export function usePaymentCollection({ collection, onSaved, ...owner }: PaymentWaysPanelProps) {
  const { busy, status, run } = useSettingSave();
  const switchRazorpay = (on: boolean) => {
    const mode = razorpaySwitchMode(on);
    if (mode === collection.mode) return;
    run(async () => {
      const outcome = await saveSetting(owner, {
        command: "payment-collection",
        entity: `${mode}:${collection.version}`,
        prefix: "payment-collection",
        // The version alone guards this change: the server takes no request key here.
        build: () => ({ expectedVersion: collection.version, mode }),
        send: (api, payload) => api.paymentCollection.update(payload),
        refused: (error) => paymentCollectionFailureCopy(readStatus(error)),
      });
      if (outcome.kind === "saved" || outcome.conflict) onSaved();
      return outcome.kind === "saved" ? succeeded(paymentCollectionSavedCopy(outcome.answer.collection.mode)) : failed(outcome.message);
    });
  };
  return { busy, status, switchRazorpay };
}
