import { createContext, type ReactNode, use } from "react";
import { StyleSheet } from "react-native";
import { SafeAreaInsetsContext, SafeAreaView } from "react-native-safe-area-context";
import { useTyping } from "@/platform/page/use-typing";

/** Whether a tab bar stands below the screens: it makes room for the phone's own bar itself. */
export const AboveTabs = createContext(false);

/** Keeps a screen clear of the phone's own bars, but for the one at its end: whatever stands there reaches below it. */
export function SafePlace({ children }: { children: ReactNode }) {
  return (
    <SafeAreaView edges={EDGES} style={styles.place}>
      {children}
    </SafeAreaView>
  );
}

/** The room that the phone's own bar needs of what stands at the end of a screen. While somebody types, the keyboard covers it. */
export function useHomeBarRoom(): number {
  const insets = use(SafeAreaInsetsContext);
  const isCovered = useTyping();
  return use(AboveTabs) || isCovered ? 0 : (insets?.bottom ?? 0);
}

const EDGES = ["top", "left", "right"] as const;

const styles = StyleSheet.create({ place: { flex: 1 } });
