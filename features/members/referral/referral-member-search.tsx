/*
 * A search field with its hits, from which one member is picked as the referrer. The typed text
 * lives here and goes to the search hook, which returns the hits; the pick belongs to the parent,
 * which gets it through `onPick` and passes it back as `picked`. Picking does not empty the field,
 * so the hits stay listed below the chosen name.
 */
import { useState } from "react";
import { StyleSheet, View } from "react-native";
import { memberSearchMaxLength } from "@/contracts/members/member-values";
import { Field } from "@/ui/forms/field";
import { InlineAction } from "@/ui/forms/inline-action";
import { useSpokenHits } from "@/ui/forms/member-search";
import { Note } from "@/ui/text/note";
import { ThemedText } from "@/ui/text/themed-text";
import { Pressable } from "@/ui/theme/pressable";
import { useThemeColors } from "@/ui/theme/theme";
import { radiusTokens, spacingTokens } from "@/ui/theme/tokens";
import { isSelfReferral, type ReferralPick, referralPickLabel } from "./referral-rules";
import { type ReferrerCandidate, useReferrerSearch } from "./use-referrer-search";

type ReferralMemberSearchProps = {
  businessId: string;
  /** The member who was referred; nobody refers themselves. */
  excludeMemberId: string | null;
  /**
   * Held by the parent; this component only displays its label.
   */
  picked: ReferralPick | null;
  /**
   * Locks the field, the hits and the link for another choice together, so that nothing can be
   * altered while a save runs.
   */
  disabled: boolean;
  onPick: (pick: ReferralPick) => void;
  onClear: () => void;
  /**
   * Hears each edit with the text as typed, spaces included.
   */
  onType?: (text: string) => void;
};

/** Finds the member who brought somebody to the gym. */
export function ReferralMemberSearch({ businessId, excludeMemberId, picked, disabled, onPick, onClear, onType }: ReferralMemberSearchProps) {
  const [text, setText] = useState("");
  // The hook already leaves out the excluded member. The rows test for it once more, since earlier
  // hits stay on screen until a newer answer arrives: if `excludeMemberId` changes meanwhile, the
  // row of that member is disabled at once.
  const { results, foundNothing } = useReferrerSearch(businessId, text, excludeMemberId);
  // Gets the count after filtering, which is the number of rows on screen.
  useSpokenHits(results.length);
  return (
    <View style={styles.search}>
      <Field
        label="Referred by (optional)"
        spokenLabel="Search members to set as the referrer"
        placeholder="Search an existing member"
        autoCapitalize="none"
        maxLength={memberSearchMaxLength}
        plainDigits
        returnKeyType="search"
        editable={!disabled}
        value={text}
        onChangeText={(typed) => {
          // Stored untrimmed, so that a space typed between two names is not swallowed; the search
          // hook trims its own copy.
          setText(typed);
          onType?.(typed);
        }}
      />
      {picked ? (
        <>
          <ThemedText kind="label">{`Referring member: ${picked.label}`}</ThemedText>
          <View style={styles.link}>
            <InlineAction label="Use a different member" disabled={disabled} onPress={onClear} />
          </View>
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
        <ThemedText kind="label" tone="muted" aria-live="polite">
          No existing member matches this text.
        </ThemedText>
      ) : null}
    </View>
  );
}

/**
 * One hit as a pressable row. The label names the member and the action, since the row's visible
 * text alone does not say what a press does. Being disabled wins over being pressed for the
 * opacity: 0.5 when disabled, 0.75 while pressed, otherwise 1.
 */
function Candidate({ member, disabled, onPress }: { member: ReferrerCandidate; disabled: boolean; onPress: () => void }) {
  const colors = useThemeColors();
  return (
    <Pressable
      role="button"
      aria-label={`Set ${member.displayName} as the referrer`}
      disabled={disabled}
      onPress={onPress}
      style={({ pressed }) => [styles.candidate, { borderColor: colors.line, opacity: disabled ? 0.5 : pressed ? 0.75 : 1 }]}
    >
      <ThemedText kind="body" strong style={styles.name}>
        {member.displayName}
      </ThemedText>
      <Note text={member.memberNumber} />
    </Pressable>
  );
}

const styles = StyleSheet.create({
  search: { gap: spacingTokens.sm },
  link: { alignItems: "flex-start" },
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
  name: { flex: 1 },
});
