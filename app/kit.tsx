import { Unmatched } from "expo-router";

/** For developers only: without the setting, the gallery's code stays out of the bundle. */
const Gallery = process.env.EXPO_PUBLIC_KIT_GALLERY ? require("@/features/kit-gallery/kit-gallery-screen").KitGalleryScreen : Unmatched;

export default function KitRoute() {
  return <Gallery />;
}
