import { CameraView, useCameraPermissions } from "expo-camera";
import { useEffect } from "react";
import { subscribeForeground } from "./application-state";
import type { CameraPermission, QrCameraProps } from "./qr-camera-type";

/** The live picture of the back camera, which reads QR codes only. */
export function QrCamera({ torch, onRead, onReady, style }: QrCameraProps) {
  return (
    <CameraView
      style={style}
      facing="back"
      enableTorch={torch}
      barcodeScannerSettings={{ barcodeTypes: ["qr"] }}
      onCameraReady={() => onReady?.({ hasTorch: true })}
      onBarcodeScanned={({ data }) => onRead(data)}
    />
  );
}

/** The camera permission, null until it is known, and a function that asks for it. */
export function useCameraPermission(): [CameraPermission | null, () => Promise<CameraPermission>] {
  const [permission, ask, read] = useCameraPermissions();
  // Android tells nobody what was allowed in its settings.
  useEffect(() => subscribeForeground((inForeground) => void (inForeground && read())), [read]);
  return [permission, ask];
}
