import { discardPickedPhotos } from "@/platform/storage/picked-photos";
import { discardHandedOnFiles, sweepSharedFiles } from "@/platform/storage/shared-files";

/** Deletes the photos and documents that lie unencrypted on this phone while they are taken or shared. Never fails. */
export function discardReadableFiles(): void {
  discardPickedPhotos();
  sweepSharedFiles();
  discardHandedOnFiles();
}

let hasLooked = false;

/** What lay there when the system ended the application. Only the first call looks: later ones could meet a share under way. */
export function discardFilesOfLastRun(): void {
  if (hasLooked) return;
  hasLooked = true;
  discardReadableFiles();
}
