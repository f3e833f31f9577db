import { createContext, type ReactNode, use } from "react";
import { StyleSheet } from "react-native";
import { SafeAreaView } from "react-native-safe-area-context";
import { useTyping } from "@/platform/page/use-typing";

/** Whether a tab bar stands below the screens: it makes room for the phone's own bar itself. */
export const AboveTabs = createContext(false);

/** Keeps a screen clear of the phone's own bars. While somebody types, the keyboard covers the one at the end. */
export function SafePlace({ children }: { children: ReactNode }) {
  const isTyping = useTyping();
  const endsAtBar = !use(AboveTabs) && !isTyping;
  return (
    <SafeAreaView edges={endsAtBar ? ALL : ALL_BUT_END} style={styles.place}>
      {children}
    </SafeAreaView>
  );
}

const ALL = ["top", "left", "right", "bottom"] as const;
const ALL_BUT_END = ["top", "left", "right"] as const;

const styles = StyleSheet.create({ place: { flex: 1 } });
