import { useRouter } from "expo-router";
import { StyleSheet, View } from "react-native";
import type { LocalMember } from "@/data/local/readers";
import { ActionTile } from "@/ui/blocks/action-tile";
import { spacingTokens } from "@/ui/theme/tokens";

type MemberActionsProps = { businessId: string; member: LocalMember };

/** What the desk does with the member; an archived one can do nothing here. */
export function MemberActions({ businessId, member: { id: memberId, displayName, memberNumber, status } }: MemberActionsProps) {
  const router = useRouter();
  if (status !== "active") return null;
  const checkIn = () => router.navigate({ pathname: "/staff/live/members/check-in/[memberId]", params: { businessId, memberId } });
  const memberLabel = [displayName, memberNumber && `#${memberNumber}`].filter(Boolean).join(" · ");
  const pay = () => router.navigate({ pathname: "/staff/live/payments/record", params: { businessId, memberId, memberLabel } });
  return (
    <View style={styles.row}>
      <ActionTile primary icon="log-in-outline" label="Check in" onPress={checkIn} style={styles.action} />
      <ActionTile icon="card-outline" label="Payment" onPress={pay} style={styles.action} />
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: "row", flexWrap: "wrap", gap: spacingTokens.sm },
  action: { minWidth: 72, minHeight: 64 },
});
