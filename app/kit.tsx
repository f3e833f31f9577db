import { RootIndex } from "@/features/start/root-index";

/** For developers only: without the setting, the gallery's code stays out of the bundle, and its address leads where any unknown one does. */
const Gallery = process.env.EXPO_PUBLIC_KIT_GALLERY ? require("@/features/kit-gallery/kit-gallery-screen").KitGalleryScreen : RootIndex;

export default function KitRoute() {
  return <Gallery />;
}
