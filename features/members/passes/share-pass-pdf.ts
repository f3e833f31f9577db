/*
 * Builds the page of a pass, stamped with the current time, and hands it on to be shared under a
 * file name made from the member number alone. Without a page nothing is shared, and the caller
 * gets the failure text.
 */
import { memberPassPdfFileName } from "@/ui/documents/document-names";
import { buildPassHtml } from "@/ui/documents/pass-document";
import { sharePdf } from "@/ui/documents/share-pdf";

type Pass = { token: string; displayName: string; memberNumber: string };

/** Gives what went wrong, or null. The file would let its finder in. */
export async function sharePassPdf({ token, displayName, memberNumber }: Pass): Promise<string | null> {
  const page = buildPassHtml({ token, displayName, memberNumber, generatedAt: new Date().toISOString() });
  return page ? sharePdf({ page, fileName: memberPassPdfFileName(memberNumber), copy: COPY }) : COPY.failed;
}

const COPY = {
  unavailable: "Sharing is unavailable on this phone, so the pass PDF could not be sent.",
  failed: "The pass PDF could not be shared. The token above still works — try again.",
};
