import { Children, type ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { ListCard } from "@/features/finance/kit/records/list-card";
import { spacingTokens } from "@/ui/theme/tokens";

/** A record, and below it each thing that can be done about it. */
export function RecordCard({ record, children }: { record: ReactNode; children: ReactNode }) {
  return (
    <ListCard>
      {record}
      {Children.map(children, (action) => action && <View style={styles.action}>{action}</View>)}
    </ListCard>
  );
}

const styles = StyleSheet.create({ action: { padding: spacingTokens.lg, gap: spacingTokens.md } });
