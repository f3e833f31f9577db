/*
 * Lays out the settings panels for one gym and gives each its data, its owner and, where needed,
 * the right to manage. Reads that more than one part uses are started here and passed down, while
 * the other panels load through their own SectionData. Each panel also gets the `amend` of its
 * read, so that a saved answer can update what is shown without another read.
 */
import { useState } from "react";
import type { SaveOwner } from "@/data/saves/send-attempt";
import { type StaffRole, settingsCapabilities } from "@/features/frame/role-rights";
import { CheckinPanel } from "@/features/settings/checkin/checkin-panel";
import { TrialsPanel } from "@/features/settings/checkin/trials-panel";
import { OnlinePaymentsPanel } from "@/features/settings/payments/online-payments-panel";
import { PaymentWaysPanel } from "@/features/settings/payments/payment-ways-panel";
import { ReceivingAccountsPanel } from "@/features/settings/payments/receiving-accounts-panel";
import { ProfilePanel } from "@/features/settings/profile/profile-panel";
import { useRecentReminders } from "@/features/settings/reminders/use-reminder-settings";
import { WhatsappPanel } from "@/features/settings/reminders/whatsapp-panel";
import { SupportPanel } from "@/features/settings/support/support-panel";
import { TaxPanel } from "@/features/settings/tax/tax-panel";
import { InOrder } from "@/ui/loading/in-order";
import { useOnlineQuery } from "@/ui/loading/online-query";
import { ReadSection, SectionData } from "./section-data";
import { readSettings } from "./setting-reads";
import { SettingsHero } from "./settings-hero";

/** Each panel fails on its own. All reads go out together, and each of them once. */
export function SettingsSection({ role, ...owner }: SaveOwner & { role: StaffRole }) {
  const { businessId } = owner;
  // Derived from the role. It unlocks the profile and online payments panels and decides whether
  // support appears; the WhatsApp panel goes by `canManage` in its own settings instead.
  const { manage } = settingsCapabilities(role);
  // Feeds both the card at the top and the profile panel, so it is read here and not inside a
  // SectionData.
  const profile = useOnlineQuery(() => readSettings.profile(businessId), [businessId]);
  // Shared by the payment ways and the online payments panels; an amendment made in the first
  // reaches the second as well.
  const collection = useOnlineQuery(() => readSettings.paymentCollection(businessId), [businessId]);
  // Started here, so that the list does not wait for the reminder settings that its panel needs
  // first.
  const recentReminders = useRecentReminders(businessId);
  /** The card stays as it was when the screen was opened. */
  const [card, setCard] = useState(profile.data);
  // Setting state while rendering is allowed here because the guard turns false after the first
  // time; without it the component would render endlessly. Later amendments of the profile reach
  // its panel but not the card.
  if (!card && profile.data) setCard(profile.data);
  // Common to the panels that load for themselves: another gym starts a fresh read, and the
  // section name appears in the sentence shown when access is refused.
  const frame = { deps: [businessId], section: "Settings" };
  return (
    <InOrder>
      {card ? <SettingsHero profile={card} role={role} /> : null}
      <ReadSection query={profile} section="Settings" what="the business profile">
        {(read, amend) => <ProfilePanel {...owner} canManage={manage} profile={read} amend={amend} />}
      </ReadSection>
      <SectionData {...frame} what="the receiving accounts" load={() => readSettings.receivingAccounts(businessId)}>
        {(register, amend) => <ReceivingAccountsPanel {...owner} {...register} amend={amend} />}
      </SectionData>
      <ReadSection query={collection} section="Settings" what="the payment collection mode">
        {(read, amend) => <PaymentWaysPanel {...owner} collection={read} amend={amend} />}
      </ReadSection>
      <OnlinePaymentsPanel businessId={businessId} canManage={manage} collection={collection} />
      <SectionData {...frame} what="the tax settings" load={() => readSettings.tax(businessId)}>
        {(settings, amend) => <TaxPanel {...owner} settings={settings} amend={amend} />}
      </SectionData>
      <SectionData {...frame} what="the branch check-in settings" load={() => readSettings.checkin(businessId)}>
        {(modes, amend) => <CheckinPanel {...owner} {...modes} amend={amend} />}
      </SectionData>
      <SectionData {...frame} what="the member trial setting" load={() => readSettings.trials(businessId)}>
        {(settings, amend) => <TrialsPanel {...owner} settings={settings} amend={amend} />}
      </SectionData>
      <SectionData {...frame} what="the WhatsApp reminder settings" load={() => readSettings.reminders(businessId)}>
        {(settings, amend) => <WhatsappPanel businessId={businessId} settings={settings} amend={amend} recent={recentReminders} />}
      </SectionData>
      {manage ? <SupportPanel businessId={businessId} /> : null}
    </InOrder>
  );
}
