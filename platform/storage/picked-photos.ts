import { Directory, File, Paths } from "expo-file-system";
import { Platform } from "react-native";

/** Where the picker and the scaling keep their copies, below the cache folder. */
const CACHES = ["ImagePicker", "ImageManipulator"];

const PICTURE = /\.(jpe?g|png|heic|heif|webp|gif|tiff?|bmp|dng)$/i;

/** Deletes the unencrypted copies of photos that were taken or chosen. Never fails: what is left waits for the next time. */
export function discardPickedPhotos(): void {
  for (const name of CACHES) attempt(() => discard(new Directory(Paths.cache, name)));
  if (Platform.OS === "ios") attempt(discardChosenOriginals);
}

/** The file that the camera was given, once there is something in it. */
export function findCameraPhoto(): string | null {
  const folder = new Directory(Paths.cache, "ImagePicker");
  const photos = folder.exists ? folder.list() : [];
  return photos.find((entry) => entry instanceof File && entry.size > 0)?.uri ?? null;
}

/** iOS puts the photo that was chosen, uncut, among the application's temporary files. */
function discardChosenOriginals(): void {
  const folder = new Directory(Paths.cache, "..", "..", "tmp");
  if (!folder.exists) return;
  for (const entry of folder.list()) if (entry instanceof File && PICTURE.test(entry.name)) attempt(() => discard(entry));
}

function discard(found: Directory | File): void {
  if (found.exists) found.delete();
}

function attempt(step: () => void): void {
  try {
    step();
  } catch {
    // One copy does not wait for the other.
  }
}
