import { StyleSheet, Text, View } from "react-native";
import { CachedImage } from "@/platform/page/cached-image";
import { fixedTextSize } from "@/platform/page/fixed-text-size";
import { fontFamilies, useThemeColors } from "@/ui/theme/theme";
import { type MemberPhotoSource, memberInitials, type PhotoUrlLoader } from "./photo-rules";
import { useMemberPhoto } from "./use-member-photo";

type MemberAvatarProps = {
  name: string;
  photo: MemberPhotoSource;
  size?: number;
  cacheKey?: string;
  onPhotoError?: (url: string) => void;
};

const SMALLEST = 24;

/** A round photo or the initials. Screen readers pass over it: the name stands beside it. */
export function MemberAvatar({ name, photo, size = 40, cacheKey, onPhotoError }: MemberAvatarProps) {
  const colors = useThemeColors();
  const diameter = Math.max(SMALLEST, size);
  return (
    <View
      aria-hidden
      importantForAccessibility="no-hide-descendants"
      style={[styles.circle, { width: diameter, height: diameter, borderRadius: diameter / 2, backgroundColor: colors.soft }]}
    >
      {photo.kind === "photo" ? (
        <CachedImage url={photo.url} cacheKey={cacheKey} onError={() => onPhotoError?.(photo.url)} />
      ) : (
        <Text allowFontScaling={false} style={[styles.initials, fixedTextSize, { color: colors.accent, fontSize: diameter * 0.4 }]}>
          {memberInitials(name)}
        </Text>
      )}
    </View>
  );
}

type MemberPhotoAvatarProps = {
  memberId: string;
  name: string;
  load: PhotoUrlLoader;
  size: number;
  refreshKey?: string | number;
  cacheKey?: string;
};

/** The avatar of a member whose photo, if there is one, is asked for here. */
export function MemberPhotoAvatar({ memberId, name, load, size, refreshKey, cacheKey }: MemberPhotoAvatarProps) {
  const { source, markFailed } = useMemberPhoto(memberId, load, refreshKey);
  return <MemberAvatar name={name} photo={source} size={size} cacheKey={cacheKey} onPhotoError={markFailed} />;
}

const styles = StyleSheet.create({
  circle: { alignItems: "center", justifyContent: "center", overflow: "hidden" },
  initials: { fontFamily: fontFamilies.semibold },
});
