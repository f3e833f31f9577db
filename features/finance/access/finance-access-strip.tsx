import { View } from "react-native";
import type { StaffRole } from "@/features/frame/role-rights";
import { ActionButton } from "@/ui/blocks/action-button";
import { StatusLine } from "@/ui/blocks/status-line";

type FinanceAccessStripProps = {
  role: StaffRole;
  refreshing: boolean;
  notice: string | null;
  onRefresh: () => void;
};

/** Lets staff ask for their rights anew after the owner has changed them. The owner has all of them always. */
export function FinanceAccessStrip({ role, refreshing, notice, onRefresh }: FinanceAccessStripProps) {
  if (role === "owner") return null;
  return (
    <View>
      <ActionButton variant="quiet" label={refreshing ? "Refreshing finance access…" : "Refresh finance access"} disabled={refreshing} onPress={onRefresh} />
      <StatusLine message={notice} />
    </View>
  );
}
