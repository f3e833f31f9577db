import { File, Paths } from "expo-file-system";
import * as Sharing from "expo-sharing";
import { Share } from "react-native";

type ShareFileOptions = {
  mimeType: string;
  /** The name under which a browser saves the file. */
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

/** Settles when the share sheet is gone. */
export function shareFile(uri: string, options: ShareFileOptions): Promise<void> {
  return Sharing.shareAsync(uri, options);
}

/** Shares plain text through the system's share sheet. */
export async function shareText({ title, message }: { title: string; message: string }): Promise<void> {
  await Share.share({ title, message });
}
