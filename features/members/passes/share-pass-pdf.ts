import { printToPdf } from "@/platform/device/print";
import { canShareFiles, shareFile } from "@/platform/device/share-file";
import { memberPassPdfFileName } from "@/ui/documents/document-names";
import { buildPassHtml } from "@/ui/documents/pass-document";
import { discardSharedFile } from "@/ui/documents/shared-files";

type Pass = { token: string; displayName: string; memberNumber: string };

/** Gives what went wrong, or null. The file never outlives the share: it would let its finder in. */
export async function sharePassPdf({ token, displayName, memberNumber }: Pass): Promise<string | null> {
  try {
    const page = buildPassHtml({ token, displayName, memberNumber, generatedAt: new Date().toISOString() });
    if (!page) return FAILED;
    const uri = await printToPdf(page);
    try {
      if (!(await canShareFiles())) return "Sharing is unavailable on this phone, so the pass PDF could not be sent.";
      await shareFile(uri, { mimeType: "application/pdf", dialogTitle: memberPassPdfFileName(memberNumber), UTI: "com.adobe.pdf" });
    } finally {
      discardSharedFile(uri);
    }
    return null;
  } catch {
    return FAILED;
  }
}

const FAILED = "The pass PDF could not be shared. The token above still works — try again.";
