import type { StyleProp, ViewStyle } from "react-native";

export type QrCameraProps = {
  torch: boolean;
  /** Called with the text of each QR code in sight, many times a second. */
  onRead: (text: string) => void;
  /** Called once there is a picture. */
  onReady?: (camera: { hasTorch: boolean }) => void;
  style?: StyleProp<ViewStyle>;
};

export type CameraPermission = { granted: boolean; canAskAgain: boolean };
