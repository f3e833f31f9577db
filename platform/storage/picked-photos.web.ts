/** A browser keeps no copy of a photo that was chosen. */
export function discardPickedPhotos(): void {}
