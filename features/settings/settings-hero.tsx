/*
 * Draws the card at the top of the settings: a letter mark, the gym's name, the role of the
 * signed-in person, and a line with city, time zone and currency. It works only from the profile
 * and role it is given; gymGlance derives the letter and the line.
 */
import { StyleSheet, View } from "react-native";
import type { StaffRole } from "@/features/frame/role-rights";
import { staffRoleLabel } from "@/features/staff-tools/more/account-labels";
import { fixedTextSize } from "@/platform/page/fixed-text-size";
import { cardStyle } from "@/ui/blocks/panel";
import { Note } from "@/ui/text/note";
import { ThemedText } from "@/ui/text/themed-text";
import { useThemeColors } from "@/ui/theme/theme";
import { radiusTokens, spacingTokens } from "@/ui/theme/tokens";
import type { BusinessProfile } from "./setting-reads";

/** The gym at a glance. */
export function SettingsHero({ profile, role }: { profile: BusinessProfile; role: StaffRole }) {
  const colors = useThemeColors();
  const { letter, line } = gymGlance(profile);
  return (
    <View role="group" aria-label={`${profile.name} at a glance`} style={cardStyle(colors)}>
      <View style={styles.head}>
        <View aria-hidden style={[styles.mark, { backgroundColor: colors.soft }]}>
          <ThemedText kind="heading" tone="accent" allowFontScaling={false} style={fixedTextSize}>
            {letter}
          </ThemedText>
        </View>
        <View style={styles.texts}>
          <ThemedText kind="heading">{profile.name}</ThemedText>
          <Note kind="caption" text={`Signed in as ${staffRoleLabel(role)}`} />
        </View>
      </View>
      <Note kind="caption" text={line} />
    </View>
  );
}

/**
 * The mark is a fixed 44 by 44 box, which is why its letter is drawn without font scaling. It is
 * hidden from screen readers, since the full name stands next to it.
 */
const styles = StyleSheet.create({
  head: { flexDirection: "row", alignItems: "center", gap: spacingTokens.md },
  mark: { width: 44, height: 44, borderRadius: radiusTokens.md, alignItems: "center", justifyContent: "center" },
  texts: { flex: 1, gap: 2 },
});

/** The letter that stands for a gym, and where it is at work. */
function gymGlance({ name, city, timezone, currency }: BusinessProfile): { letter: string; line: string } {
  // Destructuring takes the first whole character of the trimmed name: " harbour" gives "h", shown
  // as "H". A blank name has none and falls back to "G".
  const [first = "G"] = name.trim();
  return { letter: first.toUpperCase(), line: [city || "City not set", timezone, currency].join(" · ") };
}
