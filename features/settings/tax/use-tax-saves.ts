import { readStatus, type SettingsOwner, saveSetting } from "@/features/settings/save-setting";
import type { TaxRate, TaxSettings } from "@/features/settings/setting-reads";
import { failed, useSettingSave } from "@/features/settings/use-setting-save";
import { type TaxRatePayload, type TaxSettingsPayload, taxFailureCopy } from "./tax-rules";

export type TaxFormProps = SettingsOwner & {
  settings: TaxSettings;
  onBusyChange: (busy: boolean) => void;
  onSaved: (message: string) => void;
};

const refused = (error: unknown) => taxFailureCopy(readStatus(error));

export function useTaxSettingsSave({ settings: { version }, onBusyChange, onSaved, ...owner }: TaxFormProps) {
  const { busy, status, run } = useSettingSave(onBusyChange);
  const save = (fields: TaxSettingsPayload) =>
    run(async () => {
      const outcome = await saveSetting(owner, {
        command: "tax-settings",
        entity: `${JSON.stringify(fields)}:${version}`,
        prefix: "tax-settings",
        build: (requestKey) => ({ ...fields, expectedVersion: version, requestKey }),
        send: (api, payload) => api.taxSettings.update(payload),
        refused,
      });
      if (outcome.kind === "failed") return failed(outcome.message);
      onSaved("Tax settings saved.");
      return null;
    });
  return { busy, status, save };
}

/** `rate` is null for a new one, which starts at version 0. */
export function useTaxRateSave({ rate, onBusyChange, onSaved, accountId, businessId }: TaxFormProps & { rate: TaxRate | null }) {
  const { busy, status, run } = useSettingSave(onBusyChange);
  const { id, version } = rate ?? { id: null, version: 0 };
  const save = (fields: TaxRatePayload) =>
    run(async () => {
      const outcome = await saveSetting(
        { accountId, businessId },
        {
          command: rate ? "tax-rate-update" : "tax-rate-create",
          entity: `${JSON.stringify(fields)}:${id ?? "new"}:${version}`,
          prefix: "tax-rate",
          build: (requestKey) => ({ ...fields, rateId: id, expectedVersion: version, requestKey }),
          send: (api, payload) => api.taxSettings.upsertRate(payload),
          refused,
        },
      );
      if (outcome.kind === "failed") return failed(outcome.message);
      onSaved(rate ? "Tax rate saved." : "Tax rate added.");
      return null;
    });
  return { busy, status, save };
}
