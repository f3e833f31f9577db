/*
 * Renders the report with a device layer whose share never finishes, and presses the share button
 * twice. That holds the first share in progress, so the test can see that the second press starts
 * nothing and that the file is not discarded early.
 */
import { fireEvent, render, screen } from "@testing-library/react-native";
import { shareFile } from "@/platform/device/share-file";
import { discardSharedFile } from "@/platform/storage/shared-files";
import type { FinanceReport } from "@/ui/documents/finance-report-csv";
import { ReportBody } from "./report-body";

// The promise from shareFile never settles. If it did, the first share could end before the second
// press, and the file would rightly be discarded.
jest.mock("@/platform/device/share-file", () => ({
  canShareFiles: async () => true,
  writeCacheFile: async (name: string) => `cache/${name}`,
  shareFile: jest.fn(() => new Promise(() => {})),
}));
jest.mock("@/platform/storage/shared-files", () => ({ discardSharedFile: jest.fn() }));

test("a double tap shares a report once, and its file stays until that has ended", async () => {
  const report: FinanceReport = {
    businessId: "gym",
    timezone: "Asia/Kolkata",
    from: "2026-12-01",
    to: "2026-12-23",
    generatedAt: "2026-12-23T10:00:00Z",
    access: { invoices: true, payments: true, cash: true },
    untracked: [],
    rows: [],
  };
  await render(<ReportBody report={report} />);
  const share = screen.getByRole("button", { name: "Share CSV" });
  await fireEvent.press(share);
  await fireEvent.press(share);
  expect(shareFile).toHaveBeenCalledTimes(1);
  // The discard belongs to the end of the share, which never comes here.
  expect(discardSharedFile).not.toHaveBeenCalled();
});
