import { Directory, File, Paths } from "expo-file-system";
import * as Sharing from "expo-sharing";
import { Share } from "react-native";
import { discardHandedOnFiles, HANDED_ON } from "@/platform/storage/shared-files";

type ShareFileOptions = {
  mimeType: string;
  /** Also the name under which it is received. */
  dialogTitle: string;
  /** Apple's name of the file type. */
  UTI?: string;
};

export function canShareFiles(): Promise<boolean> {
  return Sharing.isAvailableAsync();
}

/** Writes a text file into the cache folder, in place of one of the same name; gives its address. */
export async function writeCacheFile(name: string, text: string): Promise<string> {
  const file = new File(Paths.cache, name);
  file.create({ overwrite: true });
  await file.write(text);
  return file.uri;
}

/** Android tells that the sheet has gone, not that the file was read: mail and cloud storage do that when they send it. */
const READING_MS = 10 * 60_000;
let readers: ReturnType<typeof setTimeout> | undefined;

/** Settles when the share sheet is gone. The file can be deleted then: whoever receives it reads a copy, which stays for a while. */
export async function shareFile(uri: string, options: ShareFileOptions): Promise<void> {
  clearTimeout(readers);
  try {
    const folder = new Directory(Paths.cache, HANDED_ON);
    folder.create({ idempotent: true });
    const copy = new File(folder, options.dialogTitle);
    await new File(uri).copy(copy, { overwrite: true });
    await Sharing.shareAsync(copy.uri, options);
  } finally {
    readers = setTimeout(discardHandedOnFiles, READING_MS);
  }
}

/** Shares plain text through the system's share sheet. */
export async function shareText({ title, message }: { title: string; message: string }): Promise<void> {
  await Share.share({ title, message });
}
