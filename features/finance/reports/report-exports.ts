/*
 * Sends a finished report off the screen as a PDF, a print or a CSV. The PDF and the print are
 * built from the same HTML page, while the CSV goes out as a temporary file with plain text as its
 * fallback. Failures of printing and of CSV sharing are caught here and come back as a sentence.
 */
import { printHtml } from "@/platform/device/print";
import { canShareFiles, shareFile, shareText, writeCacheFile } from "@/platform/device/share-file";
import { discardSharedFile } from "@/platform/storage/shared-files";
import { reportCsvFileName, reportPdfFileName } from "@/ui/documents/document-names";
import { type FinanceReport, financeReportCsv, reportShareContent } from "@/ui/documents/finance-report-csv";
import { buildReportHtml } from "@/ui/documents/report-document";
import { sharePdf } from "@/ui/documents/share-pdf";

/* Each gives the sentence for what went wrong, or null. */

export function saveReportPdf(report: FinanceReport): Promise<string | null> {
  return sharePdf({
    page: buildReportHtml(report),
    fileName: reportPdfFileName(report.from, report.to),
    copy: {
      unavailable: "Sharing is unavailable on this phone, so the PDF was rendered but could not be sent.",
      failed: "The PDF could not be rendered. Nothing was sent.",
    },
  });
}

export async function printReport(report: FinanceReport): Promise<string | null> {
  try {
    await printHtml(buildReportHtml(report));
    return null;
  } catch {
    return "Printing could not start. Nothing was sent.";
  }
}

/** Shares the report as a file; as plain text where the phone shares no files, or that fails. */
export async function shareReportCsv(report: FinanceReport): Promise<string | null> {
  try {
    // A phone that shares no files skips this block and reaches the text below, just as a failed
    // write or share does through the catch.
    if (await canShareFiles()) {
      await shareCsvFile(report);
      return null;
    }
  } catch {
    // The text holds the same figures.
  }
  try {
    await shareText(reportShareContent(report));
    return null;
  } catch {
    return "The share sheet could not open. Nothing was sent.";
  }
}

async function shareCsvFile(report: FinanceReport): Promise<void> {
  const name = reportCsvFileName(report.from, report.to);
  const uri = await writeCacheFile(name, financeReportCsv(report));
  try {
    // The await matters: without it the finally block would remove the file while the share is
    // still reading it.
    await shareFile(uri, { mimeType: "text/csv", dialogTitle: name });
  } finally {
    // Runs after success and failure alike, so a failed share leaves no copy of the report behind
    // before the text is tried.
    discardSharedFile(uri);
  }
}
