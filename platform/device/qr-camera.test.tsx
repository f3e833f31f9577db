/*
 * Checks that the camera permission is read again when the application comes to the front. Nothing
 * here asks for it, so only the foreground event can bring the changed answer in.
 */
import { act, renderHook, waitFor } from "@testing-library/react-native";
import { AppState } from "react-native";
import { useCameraPermission } from "./qr-camera";

let mockGranted = false;

jest.mock("expo-camera", () => {
  const read = async () => ({ granted: mockGranted, canAskAgain: false });
  return { CameraView: () => null, useCameraPermissions: require("expo").createPermissionHook({ getMethod: read, requestMethod: read }) };
});

test("who allows the camera in the phone's settings can scan after coming back", async () => {
  const listen = jest.spyOn(AppState, "addEventListener");
  const { result } = await renderHook(useCameraPermission);
  await waitFor(() => expect(result.current[0]).toMatchObject({ granted: false }));
  mockGranted = true;
  // Calls the listener registered last, which `useCameraPermission` added through
  // `subscribeForeground`.
  await act(async () => listen.mock.lastCall![1]("active"));
  await waitFor(() => expect(result.current[0]).toMatchObject({ granted: true }));
});
