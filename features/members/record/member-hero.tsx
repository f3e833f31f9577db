import { useCallback } from "react";
import { StyleSheet, View } from "react-native";
import type { LocalMember } from "@/data/local/readers";
import { isLocalOptimisticId } from "@/data/outbox/local-rows";
import { memberStatusLabels } from "@/features/attendance/label-tables";
import { loadPhotoUrl } from "@/features/members/photos/load-photo-url";
import { MemberPhotoAvatar } from "@/features/members/photos/member-avatar";
import { photoCacheKey } from "@/features/members/photos/photo-rules";
import { StatusChip } from "@/ui/blocks/status-chip";
import { ThemedText } from "@/ui/text/themed-text";
import { fontFamilies, typographyTokens } from "@/ui/theme/theme";
import { spacingTokens } from "@/ui/theme/tokens";

type MemberHeroProps = {
  businessId: string;
  member: LocalMember;
  homeBranch: string | null;
  /** Grows with every change of the photo, or the former one would stay. */
  photoVersion: number;
};

/** Enough to know the person at the desk. */
export function MemberHero({ businessId, member: { id, displayName, memberNumber, status }, homeBranch, photoVersion }: MemberHeroProps) {
  const loadPhoto = useCallback(async (memberId: string) => (isLocalOptimisticId(memberId) ? null : loadPhotoUrl(businessId, memberId)), [businessId]);
  return (
    <View style={styles.hero}>
      <MemberPhotoAvatar memberId={id} name={displayName} load={loadPhoto} size={68} refreshKey={photoVersion} cacheKey={photoCacheKey(id, photoVersion)} />
      <View style={styles.words}>
        <ThemedText role="heading" aria-level={2} style={styles.name}>
          {displayName}
        </ThemedText>
        <ThemedText tone="muted" style={styles.detail}>
          {[memberNumber, homeBranch ?? "Not recorded"].filter(Boolean).join(" · ")}
        </ThemedText>
        <StatusChip label={memberStatusLabels[status] ?? status} tone={status === "active" ? "success" : "neutral"} />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  hero: { flexDirection: "row", gap: spacingTokens.lg },
  words: { flex: 1, gap: spacingTokens.xs },
  name: { fontFamily: fontFamilies.semibold, fontSize: typographyTokens.sizes.title },
  detail: { fontFamily: fontFamilies.regular, fontSize: typographyTokens.sizes.label },
});
