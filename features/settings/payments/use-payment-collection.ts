/*
 * Turns a switch for Razorpay into a guarded save of the payment collection mode. The switch
 * position becomes a mode, and a mode that differs from the one in force goes through `run` to
 * `sendAttempt`. The collection in the answer then takes the place of the held one through
 * `amend`.
 */
import { readFailure } from "@/api/read-failure";
import { sendAttempt } from "@/data/saves/send-attempt";
import { useToldSave } from "@/data/saves/use-told-save";
import type { PanelOwner, PaymentCollection } from "@/features/settings/setting-reads";
import { paymentCollectionFailureCopy, paymentCollectionSavedCopy, razorpaySwitchMode } from "./payment-way-rules";

export type PaymentWaysPanelProps = PanelOwner<"paymentCollection"> & { collection: PaymentCollection };

export function usePaymentCollection({ collection, amend, ...owner }: PaymentWaysPanelProps) {
  const { busy, status, run } = useToldSave({ title: "How payments are collected", facts: collection });
  const switchRazorpay = (on: boolean) => {
    const mode = razorpaySwitchMode(on);
    // A switch that lands on the mode in force ends here, so no request goes out and no status
    // appears.
    if (mode === collection.mode) return;
    run(() =>
      sendAttempt({
        ...owner,
        command: "payment-collection",
        entity: `${mode}:${collection.version}`,
        // The version alone guards this change: the server takes no request key here.
        build: () => ({ expectedVersion: collection.version, mode }),
        send: (api, payload) => api.paymentCollection.update(payload),
        saved: () => paymentCollectionSavedCopy(mode),
        refused: (error) => paymentCollectionFailureCopy(readFailure(error).kind),
        amend: (answer) => amend(() => answer.collection),
        // Compares the mode alone: a newer version that carries the same mode also counts as this
        // change having arrived.
        isThere: (newest: PaymentCollection) => newest.mode === mode,
      }),
    );
  };
  return { busy, status, switchRazorpay };
}
