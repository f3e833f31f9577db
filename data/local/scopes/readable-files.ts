import { discardPickedPhotos } from "@/platform/storage/picked-photos";
import { discardHandedOnFiles, sweepSharedFiles } from "@/platform/storage/shared-files";

/** Deletes the photos and documents that lie unencrypted on this phone while they are taken or shared. Never fails. */
export function discardReadableFiles(): void {
  discardPickedPhotos();
  discardSharedFiles();
}

function discardSharedFiles(): void {
  sweepSharedFiles();
  discardHandedOnFiles();
}

let hasLooked = false;

/**
 * Documents that lay there when the system ended the application. Only the first call looks: later ones could meet a share under way.
 * A photo is not among them: its member may still get it.
 */
export function discardFilesOfLastRun(): void {
  if (hasLooked) return;
  hasLooked = true;
  discardSharedFiles();
}
