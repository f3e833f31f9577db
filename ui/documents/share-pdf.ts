import { printToPdf } from "@/platform/device/print";
import { canShareFiles, shareFile } from "@/platform/device/share-file";
import { discardSharedFile } from "@/platform/storage/shared-files";

type SharedPdf = {
  /** The HTML page. */
  page: string;
  fileName: string;
  /** What went wrong, for the user: this phone shares no files, or anything else. */
  copy: { unavailable: string; failed: string };
};

/** Gives the sentence for what went wrong, or null. The file never outlives the share. */
export async function sharePdf({ page, fileName, copy }: SharedPdf): Promise<string | null> {
  try {
    const uri = await printToPdf(page);
    try {
      if (!(await canShareFiles())) return copy.unavailable;
      await shareFile(uri, { mimeType: "application/pdf", dialogTitle: fileName, UTI: "com.adobe.pdf" });
    } finally {
      discardSharedFile(uri);
    }
    return null;
  } catch {
    return copy.failed;
  }
}
