import { StyleSheet, Text, View } from "react-native";
import { CachedImage } from "@/platform/page/cached-image";
import { fixedTextSize } from "@/platform/page/fixed-text-size";
import { fontFamilies, useThemeColors } from "@/ui/theme/theme";
import { type MemberPhotoSource, memberInitials, type PhotoOwner } from "./photo-rules";
import { useMemberPhoto } from "./use-member-photo";

type MemberAvatarProps = {
  name: string;
  photo: MemberPhotoSource;
  size?: number;
  onPhotoError?: (url: string) => void;
};

const SMALLEST = 24;

/** A round photo or the initials. Screen readers pass over it: the name stands beside it. */
export function MemberAvatar({ name, photo, size = 40, onPhotoError }: MemberAvatarProps) {
  const colors = useThemeColors();
  const diameter = Math.max(SMALLEST, size);
  return (
    <View
      aria-hidden
      importantForAccessibility="no-hide-descendants"
      style={[styles.circle, { width: diameter, height: diameter, borderRadius: diameter / 2, backgroundColor: colors.soft }]}
    >
      {photo.kind === "photo" ? (
        <CachedImage url={photo.url} onError={() => onPhotoError?.(photo.url)} />
      ) : (
        <Text allowFontScaling={false} style={[styles.initials, fixedTextSize, { color: colors.accent, fontSize: diameter * 0.4 }]}>
          {memberInitials(name)}
        </Text>
      )}
    </View>
  );
}

type MemberPhotoAvatarProps = PhotoOwner & {
  name: string;
  size: number;
  /** Those that the member has now, where that is known: no other one is shown then. */
  photoIds?: string;
  refreshKey?: string | number;
};

/** The avatar of a member whose photo, if there is one, is asked for here. */
export function MemberPhotoAvatar({ name, size, refreshKey, ...owner }: MemberPhotoAvatarProps) {
  const { source, markFailed } = useMemberPhoto(owner, refreshKey);
  return <MemberAvatar name={name} photo={source} size={size} onPhotoError={markFailed} />;
}

const styles = StyleSheet.create({
  circle: { alignItems: "center", justifyContent: "center", overflow: "hidden" },
  initials: { fontFamily: fontFamilies.semibold },
});
