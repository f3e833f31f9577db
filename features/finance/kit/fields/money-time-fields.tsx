import { DateTimeFields } from "@/ui/forms/date-time-fields";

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
    <DateTimeFields
      ground="panel"
      date={{ label: "Money date (YYYY-MM-DD)", hint: "Gym time", value: dateText, onChangeText: onDateChange }}
      time={{ hint: required ? "Gym time" : "Optional", value: timeText, onChangeText: onTimeChange }}
    />
  );
}

export function joinMoneyTime(dateText: string, timeText: string): string {
  const time = timeText.trim();
  return time ? `${dateText.trim()} ${time}` : dateText.trim();
}
