/*
 * Shows the top of a member's record: photo, name, a line with member number and home branch, and
 * a row of status chips. The member, branches, periods and photo ids all come out of the one
 * `record` prop, and nothing is kept here. The clock's time goes into `heroChips` with the status
 * and the periods.
 */
import { StyleSheet, View } from "react-native";
import { MemberPhotoAvatar } from "@/features/members/photos/member-avatar";
import { useNow } from "@/platform/page/clock";
import { StatusChip } from "@/ui/blocks/status-chip";
import { WrapRow } from "@/ui/blocks/wrap-row";
import { Note } from "@/ui/text/note";
import { ThemedText } from "@/ui/text/themed-text";
import { spacingTokens } from "@/ui/theme/tokens";
import { heroChips } from "./hero-chips";
import type { MemberRecord } from "./member-record";

type MemberHeroProps = {
  businessId: string;
  record: MemberRecord;
  /** Grows with whatever may have changed the photo from here, also where nobody can tell. */
  photoVersion: number;
};

/** Enough to know the person at the desk, and whether the membership still holds. */
export function MemberHero({ businessId, record: { member, branches, periods, photoIds }, photoVersion }: MemberHeroProps) {
  const { id, displayName, memberNumber, homeBranchId, status } = member;
  const now = useNow();
  // No home branch id, or one that is not among the record's branches, reads "Not recorded".
  const homeBranch = branches.find((branch) => branch.id === homeBranchId)?.name ?? "Not recorded";
  // `photoIds?.join()` makes one string of the ids, so a record read again with the same photos
  // gives the avatar an equal prop although the array is new: ["a", "b"] gives "a,b", and null
  // gives undefined.
  return (
    <View style={styles.hero}>
      <MemberPhotoAvatar businessId={businessId} memberId={id} name={displayName} size={68} photoIds={photoIds?.join()} refreshKey={photoVersion} />
      <View style={styles.words}>
        <ThemedText kind="heading" role="heading" aria-level={2}>
          {displayName}
        </ThemedText>
        <Note text={[memberNumber, homeBranch].filter(Boolean).join(" · ")} />
        <WrapRow gap={spacingTokens.xs}>
          {heroChips(status, periods, new Date(now)).map((chip) => (
            <StatusChip key={chip.label} {...chip} />
          ))}
        </WrapRow>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  hero: { flexDirection: "row", gap: spacingTokens.lg },
  words: { flex: 1, gap: spacingTokens.xs },
});
