import { printPage } from "./print-frame";

type ShareFileOptions = { mimeType: string; dialogTitle: string; UTI?: string };

const DOWNLOAD_STARTED_MS = 60_000;

export async function canShareFiles(): Promise<boolean> {
  return true;
}

/** Gives an address that lives as long as the page, or until the file was shared. */
export async function writeCacheFile(_name: string, text: string): Promise<string> {
  return URL.createObjectURL(new Blob([text], { type: "text/plain;charset=utf-8" }));
}

/** Saves the file under the dialog's title. A document made for PDF goes to the print dialog, which offers to save it as one. */
export async function shareFile(uri: string, { mimeType, dialogTitle }: ShareFileOptions): Promise<void> {
  if (mimeType === "application/pdf") return printPage(uri, dialogTitle);
  const link = document.createElement("a");
  link.href = uri;
  link.download = dialogTitle;
  link.click();
  setTimeout(() => URL.revokeObjectURL(uri), DOWNLOAD_STARTED_MS);
}

export async function shareText({ title, message }: { title: string; message: string }): Promise<void> {
  await navigator.share({ title, text: message });
}
