import { useState } from "react";
import { StyleSheet, Text, View } from "react-native";
import { memberSearchMaxLength } from "@/contracts/members/member-lists";
import { Field } from "@/ui/forms/field";
import { ThemedText } from "@/ui/text/themed-text";
import { FocusPressable } from "@/ui/theme/focus-ring";
import { sharedStyles } from "@/ui/theme/shared-styles";
import { fontFamilies, typographyTokens, useThemeColors } from "@/ui/theme/theme";
import { radiusTokens, spacingTokens } from "@/ui/theme/tokens";
import { isSelfReferral, type ReferralPick, referralPickLabel } from "./referral-rules";
import { type ReferrerCandidate, useReferrerSearch } from "./use-referrer-search";

type ReferralMemberSearchProps = {
  businessId: string;
  /** The member who was referred; nobody refers themselves. */
  excludeMemberId: string | null;
  picked: ReferralPick | null;
  disabled: boolean;
  onPick: (pick: ReferralPick) => void;
  onClear: () => void;
};

/** Finds the member who brought somebody to the gym. */
export function ReferralMemberSearch({ businessId, excludeMemberId, picked, disabled, onPick, onClear }: ReferralMemberSearchProps) {
  const [text, setText] = useState("");
  const { results, foundNothing } = useReferrerSearch(businessId, text, excludeMemberId);
  return (
    <View style={styles.search}>
      <Field
        label="Referred by (optional)"
        spokenLabel="Search members to set as the referrer"
        placeholder="Search an existing member"
        autoCapitalize="none"
        maxLength={memberSearchMaxLength}
        editable={!disabled}
        value={text}
        onChangeText={setText}
      />
      {picked ? (
        <>
          <ThemedText style={sharedStyles.meta}>{`Referring member: ${picked.label}`}</ThemedText>
          <FocusPressable role="button" disabled={disabled} aria-disabled={disabled} onPress={onClear} style={styles.link}>
            <ThemedText tone="accent" style={styles.linkLabel}>
              Use a different member
            </ThemedText>
          </FocusPressable>
        </>
      ) : null}
      {results.map((member) => (
        <Candidate
          key={member.id}
          member={member}
          disabled={disabled || isSelfReferral(excludeMemberId, member.id)}
          onPress={() => onPick({ id: member.id, label: referralPickLabel(member) })}
        />
      ))}
      {foundNothing ? (
        <ThemedText tone="muted" aria-live="polite" style={sharedStyles.meta}>
          No existing member matches this text.
        </ThemedText>
      ) : null}
    </View>
  );
}

function Candidate({ member, disabled, onPress }: { member: ReferrerCandidate; disabled: boolean; onPress: () => void }) {
  const colors = useThemeColors();
  return (
    <FocusPressable
      role="button"
      aria-label={`Set ${member.displayName} as the referrer`}
      disabled={disabled}
      aria-disabled={disabled}
      onPress={onPress}
      style={({ pressed }) => [styles.candidate, { borderColor: colors.line, opacity: disabled ? 0.5 : pressed ? 0.75 : 1 }]}
    >
      <Text style={[styles.name, { color: colors.text }]}>{member.displayName}</Text>
      <Text style={[sharedStyles.meta, { color: colors.muted }]}>{member.memberNumber}</Text>
    </FocusPressable>
  );
}

const styles = StyleSheet.create({
  search: { gap: spacingTokens.sm },
  link: { minHeight: 44, justifyContent: "center", alignSelf: "flex-start" },
  linkLabel: { fontFamily: fontFamilies.semibold, fontSize: typographyTokens.sizes.label },
  candidate: {
    minHeight: 48,
    flexDirection: "row",
    alignItems: "center",
    gap: spacingTokens.sm,
    borderWidth: 1,
    borderRadius: radiusTokens.sm,
    paddingHorizontal: spacingTokens.md,
    paddingVertical: spacingTokens.sm,
  },
  name: { flex: 1, fontFamily: fontFamilies.medium, fontSize: typographyTokens.sizes.body },
});
