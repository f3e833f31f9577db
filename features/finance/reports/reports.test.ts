/*
 * Checks how typed days and pressed presets become a report range, and what the CSV and PDF
 * exports do with their files when sharing fails. The print, share and cache modules are mocked,
 * so the tests reach no device, while the range and export code under test runs for real. An
 * export is judged by its result, null when something went out and otherwise the sentence for the
 * user, and by which file it deleted.
 */
import { reportPresets } from "@/features/finance/kit/figures/report-days";
import { printToPdf } from "@/platform/device/print";
import { canShareFiles, shareFile, shareText, writeCacheFile } from "@/platform/device/share-file";
import { deleteFile } from "@/platform/storage/cache-files";
import { sampleReport } from "@/ui/documents/finance-report.fixture";
import { saveReportPdf, shareReportCsv } from "./report-exports";
import { daysInUse, daysToEdit, FIRST_RANGE, typeDay } from "./report-range";

jest.mock("@/platform/device/print", () => ({ printHtml: jest.fn(), printToPdf: jest.fn() }));
jest.mock("@/platform/device/share-file", () => ({ canShareFiles: jest.fn(), shareFile: jest.fn(), shareText: jest.fn(), writeCacheFile: jest.fn() }));
jest.mock("@/platform/storage/cache-files", () => ({ deleteFile: jest.fn(), listCacheFiles: jest.fn() }));

test("typing one day empties the other, which then is the gym's today", () => {
  const today = "2026-12-17";
  const presets = reportPresets(today);
  // Both ends count, so the first range is 30 days long: 13 from 18 to 30 November and 17 in
  // December.
  expect(daysInUse(FIRST_RANGE, presets, today)).toEqual({ from: "2026-11-18", to: today });
  const typed = typeDay(FIRST_RANGE, { from: "2026-10-01" });
  // The emptied day stays blank in the field, while daysInUse below fills it with today for the
  // queries.
  expect(daysToEdit(typed, presets)).toMatchObject({ from: "2026-10-01", to: "" });
  expect(daysInUse(typed, presets, today)).toEqual({ from: "2026-10-01", to: today });
  expect(typeDay(typed, { to: "2026-10-31" })).toEqual({ kind: "typed", from: "2026-10-01", to: "2026-10-31" });
  // A pressed preset is what the fields start from again.
  expect(daysToEdit({ kind: "applied", from: today, to: today }, presets)).toMatchObject({ from: today, to: today });
});

describe("exports", () => {
  beforeEach(() => {
    // Resetting also removes mock implementations, so the working defaults must be set again after
    // it. It also keeps one test's lasting failures out of the next.
    jest.resetAllMocks();
    jest.mocked(canShareFiles).mockResolvedValue(true);
    jest.mocked(writeCacheFile).mockImplementation(async (name) => `cache/${name}`);
    jest.mocked(printToPdf).mockResolvedValue("Print/1.pdf");
  });

  test("a CSV file is deleted after its share, and a failed one goes out as text", async () => {
    // Only the first file share fails; the text share still succeeds, which is why the result is
    // null.
    jest.mocked(shareFile).mockRejectedValueOnce(new Error("no target"));
    expect(await shareReportCsv(sampleReport)).toBeNull();
    const file = "cache/tovrek-finance-report-2024-04-01_2024-04-30.csv";
    expect(deleteFile).toHaveBeenCalledWith(file);
    expect(shareText).toHaveBeenCalledWith({ title: "finance-report-2024-04-01-2024-04-30.csv", message: expect.stringContaining("Überweisung") });

    // With file and text sharing both failing, nothing is left to try and the user gets a message.
    jest.mocked(canShareFiles).mockResolvedValue(false);
    jest.mocked(shareText).mockRejectedValue(new Error("closed"));
    expect(await shareReportCsv(sampleReport)).toBe("The share sheet could not open. Nothing was sent.");
  });

  test("a PDF that this phone cannot share is deleted all the same", async () => {
    jest.mocked(canShareFiles).mockResolvedValue(false);
    expect(await saveReportPdf(sampleReport)).toBe("Sharing is unavailable on this phone, so the PDF was rendered but could not be sent.");
    // This must be read before the second export, because mock calls add up within a test.
    expect([jest.mocked(shareFile).mock.calls.length, jest.mocked(deleteFile).mock.calls]).toEqual([0, [["Print/1.pdf"]]]);
    jest.mocked(printToPdf).mockRejectedValue(new Error("no printer"));
    expect(await saveReportPdf(sampleReport)).toBe("The PDF could not be rendered. Nothing was sent.");
  });
});
