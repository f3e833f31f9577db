import { gymApi } from "@/api/gym-api";
import type { SaveOwner } from "@/data/saves/send-attempt";
import type { AmendableQuery } from "@/ui/loading/online-query";

/** What the panels of the settings show, each read on its own. */
export const readSettings = {
  profile: (businessId: string) => gymApi(businessId).businessProfile.get(),
  receivingAccounts: async (businessId: string) => {
    const api = gymApi(businessId);
    const [{ accounts }, branches] = await Promise.all([api.receivingAccounts.list(), api.branches.list()]);
    return { accounts, branches };
  },
  paymentCollection: (businessId: string) => gymApi(businessId).paymentCollection.get(),
  tax: (businessId: string) => gymApi(businessId).taxSettings.get(),
  checkin: (businessId: string) => gymApi(businessId).branchCheckinSettings.list(),
  trials: (businessId: string) => gymApi(businessId).memberTrialSettings.get(),
  reminders: (businessId: string) => gymApi(businessId).whatsappReminders.getSettings(),
};

type Read<Panel extends keyof typeof readSettings> = Awaited<ReturnType<(typeof readSettings)[Panel]>>;

/** What a panel saves with. `amend` takes over what an answer says of the settings, so that the next change goes on from there. */
export type PanelOwner<Panel extends keyof typeof readSettings> = SaveOwner & Pick<AmendableQuery<Read<Panel>>, "amend">;

export type BusinessProfile = Read<"profile">;
export type ReceivingAccount = Read<"receivingAccounts">["accounts"][number];
export type PaymentCollection = Read<"paymentCollection">;
export type TaxSettings = Read<"tax">;
export type TaxRate = TaxSettings["rates"][number];
export type BranchCheckinSetting = Read<"checkin">["branches"][number];
export type MemberTrialSettings = Read<"trials">;
export type ReminderSettings = Read<"reminders">;
