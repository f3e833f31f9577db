import { StyleSheet, View } from "react-native";
import { spacingTokens } from "@/ui/theme/tokens";
import { FinanceField } from "./finance-field";

type MoneyTimeFieldsProps = {
  dateText: string;
  onDateChange: (text: string) => void;
  timeText: string;
  onTimeChange: (text: string) => void;
  required?: boolean;
};

/** When money moved. Neither text is checked here; the form hands `joinMoneyTime` of both to its own check. */
export function MoneyTimeFields({ dateText, onDateChange, timeText, onTimeChange, required = false }: MoneyTimeFieldsProps) {
  return (
    <View style={styles.row}>
      <View style={styles.date}>
        <FinanceField label="Money date (YYYY-MM-DD)" placeholder="2026-11-19" hint="Gym time" value={dateText} onChangeText={onDateChange} />
      </View>
      <View style={styles.time}>
        <FinanceField label="Time (HH:MM)" placeholder="14:30" hint={required ? "Gym time" : "Optional"} value={timeText} onChangeText={onTimeChange} />
      </View>
    </View>
  );
}

export function joinMoneyTime(dateText: string, timeText: string): string {
  const time = timeText.trim();
  return time ? `${dateText.trim()} ${time}` : dateText.trim();
}

const styles = StyleSheet.create({
  // A label that wraps must not push its input below the other one.
  row: { flexDirection: "row", alignItems: "flex-end", gap: spacingTokens.md },
  date: { flex: 1.3 },
  time: { flex: 1 },
});
