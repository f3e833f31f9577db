import { ImageManipulator, SaveFormat } from "expo-image-manipulator";
import * as ImagePicker from "expo-image-picker";
import { discardPickedPhotos, findCameraPhoto } from "@/platform/storage/picked-photos";

const OPTIONS: ImagePicker.ImagePickerOptions = { mediaTypes: "images", allowsEditing: true, aspect: [1, 1], quality: 1 };

/** Enough for the largest place that shows a photo, and far below what an upload may weigh. */
const LARGEST_SIDE = 800;

/** Takes a square photo, or chooses one from the library when the camera is not allowed; gives it as a base64 JPEG, or null. */
export async function pickSquarePhoto(): Promise<string | null> {
  try {
    const { granted } = await ImagePicker.requestCameraPermissionsAsync();
    const result = await (granted ? ImagePicker.launchCameraAsync(OPTIONS) : ImagePicker.launchImageLibraryAsync(OPTIONS));
    const photo = result.assets?.[0];
    return photo ? await scale(photo.uri) : null;
  } finally {
    discardPickedPhotos();
  }
}

/**
 * What Android's camera took although the system had ended the application behind it; null where there is nothing. The picker itself
 * remembers only a screen that was ended in order, and a phone short of memory ends it all at once.
 */
export async function readLeftPhoto(): Promise<string | null> {
  try {
    const uri = findCameraPhoto();
    return uri && (await scale(uri));
  } catch {
    return null;
  } finally {
    discardPickedPhotos();
  }
}

/** Scales a photo's middle square down; a smaller photo keeps its size. */
async function scale(uri: string): Promise<string | null> {
  const source = ImageManipulator.manipulate(uri, { maxWidth: LARGEST_SIDE, maxHeight: LARGEST_SIDE });
  const whole = await source.renderAsync();
  const side = Math.min(whole.width, whole.height);
  const [originX, originY] = [Math.floor((whole.width - side) / 2), Math.floor((whole.height - side) / 2)];
  const square = await source.crop({ originX, originY, width: side, height: side }).renderAsync();
  const { base64 } = await square.saveAsync({ format: SaveFormat.JPEG, compress: 0.5, base64: true });
  for (const held of [square, whole, source]) held.release();
  return base64 ?? null;
}
