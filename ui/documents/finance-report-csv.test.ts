/*
 * Checks the CSV text line by line, splitting it at CR LF. The two constants hold the cells
 * expected before and after the figures of a row, so each case spells out only what differs.
 */
import { sampleReport } from "./finance-report.fixture";
import { financeReportCsv, reportShareContent } from "./finance-report-csv";

const RANGE = '"7a1c0000-0000-4000-8000-000000000001","Asia/Kolkata","2024-04-01","2024-04-30","2024-05-01T04:30:00.000Z"';
const ACCESS = '"yes","yes","no","member_refunds|member_payment_reversals"';

test("every cell is quoted, numbers and empty ones included, and a quote in a cell is doubled", () => {
  const [header, first, second, ...rest] = financeReportCsv(sampleReport).split("\r\n");
  expect(header).toMatch(/^\uFEFF"business_id","timezone",.*,"limitations"$/);
  // The largest safe integer must appear with all its digits, and a count of zero as "0" rather
  // than an empty cell.
  expect(first).toContain(
    `${RANGE},"collected","Collected payments (actual money date)","Überweisung ""Haus"", bar","INR","9007199254740991","0",${ACCESS},"Each register`,
  );
  expect(second).toContain(`${RANGE},"voided_invoices","Voided invoices (void date)","","KWD","0","2",${ACCESS},"Each register`);
  // The last line also ends with CR LF, which leaves one empty piece after the split.
  expect(rest).toEqual([""]);
});

test("a report without rows says so in one line", () => {
  const lines = financeReportCsv({ ...sampleReport, rows: [], untracked: [] }).split("\r\n");
  // The header, the placeholder row and the empty piece after the final line end.
  expect(lines).toHaveLength(3);
  expect(lines[1]).toContain(`${RANGE},"","No report rows in this range","","","","","yes","yes","no","none","Each register`);
});

test("the plain-text share carries the same text under a name of its own", () => {
  expect(reportShareContent(sampleReport)).toEqual({ title: "finance-report-2024-04-01-2024-04-30.csv", message: financeReportCsv(sampleReport) });
});
