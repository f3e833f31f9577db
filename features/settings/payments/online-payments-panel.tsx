import { Panel } from "@/ui/blocks/panel";
import { ThemedText } from "@/ui/text/themed-text";
import { OwnerOnlinePayments } from "./owner-online-payments";

type OnlinePaymentsPanelProps = {
  businessId: string;
  canManage: boolean;
  /** Another number makes the panel read again. */
  refreshToken?: number;
};

/** Reads nothing for anybody but the owner. */
export function OnlinePaymentsPanel({ canManage, businessId, refreshToken = 0 }: OnlinePaymentsPanelProps) {
  if (canManage) return <OwnerOnlinePayments businessId={businessId} refreshToken={refreshToken} />;
  return (
    <Panel title="Online payments">
      <ThemedText kind="body" tone="muted">
        Only the gym owner can configure online payments.
      </ThemedText>
    </Panel>
  );
}
