/*
 * Puts the members heading above the children it is given, in one scrolling column.
 */
import type { ReactNode } from "react";
import { ScrollView, StyleSheet } from "react-native";
import { spacingTokens } from "@/ui/theme/tokens";
import { MembersHeading } from "./members-heading";

/** The tab before its list can open. */
export function MembersColumn({ children }: { children: ReactNode }) {
  return (
    <ScrollView contentContainerStyle={styles.column}>
      <MembersHeading />
      {children}
    </ScrollView>
  );
}

/**
 * The column fills a narrow screen and stays centred once the screen is wider than 640.
 */
const styles = StyleSheet.create({ column: { width: "100%", maxWidth: 640, alignSelf: "center", padding: spacingTokens.lg, gap: spacingTokens.md } });
