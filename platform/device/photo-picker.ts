import { ImageManipulator, SaveFormat } from "expo-image-manipulator";
import * as ImagePicker from "expo-image-picker";
import { discardPickedPhotos } from "@/platform/storage/picked-photos";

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

/** A smaller photo keeps its size. */
async function scale(uri: string): Promise<string | null> {
  const source = ImageManipulator.manipulate(uri, { maxWidth: LARGEST_SIDE, maxHeight: LARGEST_SIDE });
  const image = await source.renderAsync();
  const { base64 } = await image.saveAsync({ format: SaveFormat.JPEG, compress: 0.5, base64: true });
  image.release();
  source.release();
  return base64 ?? null;
}
