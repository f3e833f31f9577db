/*
 * Shows the camera in a video element and searches its frames for a QR code. One effect opens the
 * stream and puts it into state; once it is there, other effects attach it to the video, start the
 * reading timer and apply the torch. A code in sight is reported again with each reading. The
 * permission hook works apart from this and hands back at once the stream it opens.
 */
import { useCallback, useEffect, useRef, useState } from "react";
import { View } from "react-native";
import type { CameraPermission, QrCameraProps } from "./qr-camera-type";

const READ_EVERY_MS = 200;

const BACK_CAMERA: MediaStreamConstraints = { video: { facingMode: "environment" } };

/** The live picture of the back camera, or of the only one, which reads QR codes only. */
export function QrCamera({ torch, onRead, onReady, style }: QrCameraProps) {
  const video = useRef<HTMLVideoElement>(null);
  const [stream, setStream] = useState<MediaStream | null>(null);
  // Holds the newest callbacks, so a parent that passes new functions on each render does not
  // restart the timer.
  const latest = useRef({ onRead, onReady });
  useEffect(() => {
    latest.current = { onRead, onReady };
  }, [onRead, onReady]);

  useEffect(() => {
    const opening = navigator.mediaDevices.getUserMedia(BACK_CAMERA);
    opening.then(setStream).catch(() => undefined);
    // Goes through the promise and not the state, so a camera that opens only after the unmount is
    // stopped too.
    return () => {
      opening.then((opened) => opened.getTracks().map((track) => track.stop())).catch(() => undefined);
    };
  }, []);

  useEffect(() => {
    const picture = video.current;
    if (!stream || !picture) return;
    picture.srcObject = stream;
    // Not every browser can tell, and few computers have a light.
    const abilities = stream.getVideoTracks()[0]?.getCapabilities?.() as { torch?: boolean } | undefined;
    latest.current.onReady?.({ hasTorch: Boolean(abilities?.torch) });
    // A reading that takes longer than 200 ms makes the timer skip turns, so readings do not pile
    // up.
    let reading = false;
    const timer = setInterval(async () => {
      if (reading || picture.readyState < HTMLMediaElement.HAVE_ENOUGH_DATA) return;
      reading = true;
      const text = await readQrCode(picture).catch(() => null);
      reading = false;
      if (text !== null) latest.current.onRead(text);
    }, READ_EVERY_MS);
    return () => clearInterval(timer);
  }, [stream]);

  useEffect(() => {
    // Browsers without a torch refuse the wish.
    const wish = { advanced: [{ torch } as MediaTrackConstraintSet] };
    stream
      ?.getVideoTracks()[0]
      ?.applyConstraints(wish)
      .catch(() => undefined);
  }, [stream, torch]);

  return (
    <View style={[{ overflow: "hidden" }, style]}>
      <video ref={video} autoPlay muted playsInline aria-label="Camera" style={{ width: "100%", height: "100%", objectFit: "cover" }} />
    </View>
  );
}

/** The reader is a script of its own, loaded with the first picture. */
async function readQrCode(picture: HTMLVideoElement): Promise<string | null> {
  const { default: read } = await import("jsqr");
  const canvas = document.createElement("canvas");
  canvas.width = picture.videoWidth;
  canvas.height = picture.videoHeight;
  const context = canvas.getContext("2d");
  if (!context) return null;
  context.drawImage(picture, 0, 0);
  const { data, width, height } = context.getImageData(0, 0, canvas.width, canvas.height);
  // An empty text becomes null as well and is not reported. Without inversion attempts, light
  // codes on a dark ground are not looked for.
  return read(data, width, height, { inversionAttempts: "dontInvert" })?.data || null;
}

export function useCameraPermission(): [CameraPermission | null, () => Promise<CameraPermission>] {
  const [permission, setPermission] = useState<CameraPermission | null>(null);

  useEffect(() => {
    // Keeps an answer that arrives after the unmount from setting state.
    let mounted = true;
    // Not every browser tells; asking is then the way to find out.
    const known = navigator.permissions.query({ name: "camera" as PermissionName }).catch(() => ({ state: "prompt" }));
    known.then(({ state }) => mounted && setPermission({ granted: state === "granted", canAskAgain: state === "prompt" }));
    return () => {
      mounted = false;
    };
  }, []);

  const ask = useCallback(async () => {
    const opened = await navigator.mediaDevices.getUserMedia(BACK_CAMERA).catch(() => null);
    // The stream was opened only to make the browser ask; left running, it would keep the camera
    // on.
    for (const track of opened?.getTracks() ?? []) track.stop();
    // Any failure counts as a refusal, a missing camera included.
    const answer = { granted: opened !== null, canAskAgain: false };
    setPermission(answer);
    return answer;
  }, []);

  return [permission, ask];
}
