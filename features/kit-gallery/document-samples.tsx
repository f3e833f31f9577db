/*
 * Runs the pass and report builders on fixed data. The pass code is drawn as vector rectangles,
 * while the pages and the spreadsheet show only the length of the text that their builder
 * returned.
 */
import Svg, { Rect } from "react-native-svg";
import { Panel } from "@/ui/blocks/panel";
import { Row } from "@/ui/blocks/row";
import type { FinanceReport } from "@/ui/documents/finance-report-csv";
import { financeReportCsv } from "@/ui/documents/finance-report-csv";
import { buildPassHtml } from "@/ui/documents/pass-document";
import { qrLayout, qrMatrix } from "@/ui/documents/qr-layout";
import { buildReportHtml } from "@/ui/documents/report-document";

const TOKEN = "tovrek-pass-3f2a9c61d4e84b0f9a7c";

/**
 * The time of generation is in UTC: 04:30 there is 10:00 in the report's time zone. The pass
 * sample borrows it too.
 */
const REPORT: FinanceReport = {
  businessId: "7a1c0000-0000-4000-8000-000000000001",
  timezone: "Asia/Kolkata",
  from: "2031-03-01",
  to: "2031-03-31",
  generatedAt: "2031-04-01T04:30:00.000Z",
  access: { invoices: true, payments: true, cash: false },
  untracked: ["member_refunds"],
  rows: [{ metric: "collected", method: "cash", currency: "INR", amountMinor: 1250000, count: 14 }],
};

/** Dark on white in both schemes, as a scanner needs it. */
export function PassDocumentSample() {
  // A run is a stretch of neighbouring cells drawn as one rectangle: with start 3 and span 4 it
  // begins 3 cells after the padding and is 4 cells wide.
  const { cell, side, padding, runs } = qrLayout(qrMatrix(TOKEN)!, 220);
  const page = buildPassHtml({ token: TOKEN, displayName: "Asha Rao", memberNumber: "M-0042", generatedAt: REPORT.generatedAt });
  return (
    <Panel title="Member pass">
      <Svg testID="pass-code" width={side} height={side}>
        <Rect width={side} height={side} fill="#fff" />
        {runs.map(({ row, start, span }) => (
          <Rect key={`${row}-${start}`} x={padding + start * cell} y={padding + row * cell} width={span * cell} height={cell} />
        ))}
      </Svg>
      <Row label="Printable page" value={`${page?.length ?? 0} characters`} />
    </Panel>
  );
}

/**
 * Both builders run again at each render; the lengths count UTF-16 units, not bytes.
 */
export function ReportDocumentSample() {
  return (
    <Panel title="Finance report">
      <Row label="Printable page" value={`${buildReportHtml(REPORT).length} characters`} />
      <Row label="Spreadsheet file" value={`${financeReportCsv(REPORT).length} characters`} />
    </Panel>
  );
}
