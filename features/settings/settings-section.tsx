import { useState } from "react";
import { type StaffRole, settingsCapabilities } from "@/features/frame/role-rights";
import { CheckinPanel } from "@/features/settings/checkin/checkin-panel";
import { TrialsPanel } from "@/features/settings/checkin/trials-panel";
import { OnlinePaymentsPanel } from "@/features/settings/payments/online-payments-panel";
import { PaymentWaysPanel } from "@/features/settings/payments/payment-ways-panel";
import { ReceivingAccountsPanel } from "@/features/settings/payments/receiving-accounts-panel";
import { ProfilePanel } from "@/features/settings/profile/profile-panel";
import { WhatsappPanel } from "@/features/settings/reminders/whatsapp-panel";
import { SupportPanel } from "@/features/settings/support/support-panel";
import { TaxPanel } from "@/features/settings/tax/tax-panel";
import { SectionData } from "./section-data";
import { readSettings } from "./setting-reads";
import { SettingsHero } from "./settings-hero";

type SettingsSectionProps = { accountId: string; businessId: string; role: StaffRole };

/** Each panel reads and fails on its own. */
export function SettingsSection({ accountId, businessId, role }: SettingsSectionProps) {
  const { manage } = settingsCapabilities(role);
  const [refreshToken, setRefreshToken] = useState(0);
  const owner = { accountId, businessId };
  const frame = { deps: [businessId], section: "Settings" };
  return (
    <>
      <SettingsHero businessId={businessId} role={role} />
      <SectionData {...frame} what="the business profile" load={() => readSettings.profile(businessId)}>
        {(profile, reload) => <ProfilePanel {...owner} canManage={manage} profile={profile} onSaved={reload} />}
      </SectionData>
      <SectionData {...frame} what="the receiving accounts" load={() => readSettings.receivingAccounts(businessId)}>
        {({ accounts, branches }, reload) => <ReceivingAccountsPanel {...owner} accounts={accounts} branches={branches} onChanged={reload} />}
      </SectionData>
      <SectionData {...frame} what="the payment collection mode" load={() => readSettings.paymentCollection(businessId)}>
        {(collection, reload) => (
          <PaymentWaysPanel
            {...owner}
            collection={collection}
            onSaved={() => {
              reload();
              setRefreshToken((token) => token + 1);
            }}
          />
        )}
      </SectionData>
      <OnlinePaymentsPanel businessId={businessId} canManage={manage} refreshToken={refreshToken} />
      <SectionData {...frame} what="the tax settings" load={() => readSettings.tax(businessId)}>
        {(settings, reload) => <TaxPanel {...owner} settings={settings} onSaved={reload} />}
      </SectionData>
      <SectionData {...frame} what="the branch check-in settings" load={() => readSettings.checkin(businessId)}>
        {({ branches, canApplyAll }, reload) => <CheckinPanel {...owner} branches={branches} canApplyAll={canApplyAll} onSaved={reload} />}
      </SectionData>
      <SectionData {...frame} what="the member trial setting" load={() => readSettings.trials(businessId)}>
        {(settings, reload) => <TrialsPanel {...owner} settings={settings} onSaved={reload} />}
      </SectionData>
      <SectionData {...frame} what="the WhatsApp reminder settings" load={() => readSettings.reminders(businessId)}>
        {(settings, reload) => <WhatsappPanel businessId={businessId} settings={settings} onSaved={reload} />}
      </SectionData>
      {manage ? <SupportPanel businessId={businessId} /> : null}
    </>
  );
}
