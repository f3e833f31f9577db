import * as ImagePicker from "expo-image-picker";

const OPTIONS: ImagePicker.ImagePickerOptions = { mediaTypes: "images", allowsEditing: true, aspect: [1, 1], quality: 0.5, base64: true };

/** Takes a square photo, or chooses one from the library when the camera is not allowed; gives it as base64, or null. */
export async function pickSquarePhoto(): Promise<string | null> {
  const { granted } = await ImagePicker.requestCameraPermissionsAsync();
  const result = await (granted ? ImagePicker.launchCameraAsync(OPTIONS) : ImagePicker.launchImageLibraryAsync(OPTIONS));
  return result.assets?.[0]?.base64 ?? null;
}
