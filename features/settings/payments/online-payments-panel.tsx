import type { PaymentCollection } from "@/features/settings/setting-reads";
import { Panel } from "@/ui/blocks/panel";
import type { OnlineQueryState } from "@/ui/loading/online-query";
import { ThemedText } from "@/ui/text/themed-text";
import { OwnerOnlinePayments } from "./owner-online-payments";

type OnlinePaymentsPanelProps = {
  businessId: string;
  canManage: boolean;
  /** How the gym collects payments, which the panel above it changes. */
  collection: OnlineQueryState<PaymentCollection>;
};

/** Reads nothing for anybody but the owner. */
export function OnlinePaymentsPanel({ canManage, ...props }: OnlinePaymentsPanelProps) {
  if (canManage) return <OwnerOnlinePayments {...props} />;
  return (
    <Panel title="Online payments">
      <ThemedText kind="body" tone="muted">
        Only the gym owner can configure online payments.
      </ThemedText>
    </Panel>
  );
}
