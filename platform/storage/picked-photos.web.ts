/** A browser keeps no copy of a photo that was chosen. */
export function discardPickedPhotos(): void {}

export function findCameraPhoto(): string | null {
  return null;
}
