/*
 * Tests the report page, the pass page, the drawn QR code and the file names. The report cases
 * override single fields of one shared sample. The code is checked at each stage, from matrix
 * through runs and layout to the finished SVG, which is painted into pixels and read by a separate
 * decoder.
 */
import jsQR from "jsqr";
import { memberPassPdfFileName, reportCsvFileName, reportPdfFileName } from "./document-names";
import { sampleReport } from "./finance-report.fixture";
import { buildPassHtml, buildQrSvg } from "./pass-document";
import { qrLayout, qrMatrix, qrRuns } from "./qr-layout";
import { buildReportHtml } from "./report-document";

const EXCLUSION = "Some registers are outside your access, so their rows are excluded.";

test("the report page shows its figures as text, never as markup", () => {
  const page = buildReportHtml({
    ...sampleReport,
    timezone: "<b>Asia</b>",
    rows: [{ metric: "collected", method: 'card & "cash"\'s', currency: "INR", amountMinor: 1250000, count: 14 }],
  });
  expect(page).toContain("(inclusive), &lt;b&gt;Asia&lt;/b&gt;. Generated 2024-05-01T04:30:00.000Z.");
  expect(page).toContain(
    '<td>Collected payments (actual money date)</td><td>card &amp; &quot;cash&quot;&#39;s</td><td>INR</td><td class="num">1250000</td><td class="num">14</td>',
  );
  // Splitting gives one piece more than there are matches, so two pieces mean the sentence stands
  // there exactly once. The sample has no access to cash, which brings it in.
  expect(page.split(EXCLUSION)).toHaveLength(2);
});

test("a report without rows has no table, and with full access no word about missing registers", () => {
  const page = buildReportHtml({ ...sampleReport, rows: [], access: { invoices: true, payments: true, cash: true } });
  expect(page).toContain("<p>No records match this report in the registers you can read.</p>");
  expect(page).not.toContain("<table");
  expect(page).not.toContain(EXCLUSION);
});

test("the pass page escapes the member's name and needs a token that can be drawn", () => {
  const pass = { token: "pass-1", displayName: "Ana <O'Neil>", memberNumber: null, generatedAt: "2024-05-01T04:30:00.000Z" };
  expect(buildPassHtml(pass)).toContain("<p>Ana &lt;O&#39;Neil&gt; · </p>");
  // An empty token is turned away before the generator runs. The 3000 bytes below exceed the 2953
  // that the largest code holds at level L, so there the generator's error becomes null.
  expect(buildPassHtml({ ...pass, token: "" })).toBeNull();
  expect(buildPassHtml({ ...pass, token: "x".repeat(3000) })).toBeNull();
});

// The second text contains "é", two bytes in UTF-8, and so covers the conversion to bytes before
// encoding.
test.each(["tovrek-pass-3f2a9c61d4e84b0f9a7c", "https://example.test/é?a=1&b=2", "x".repeat(400)])("a decoder reads the drawn code back: %.40s", (text) => {
  const svg = buildQrSvg(text)!;
  // The first width in the markup is that of the svg element itself.
  const side = Number(/width="(\d+)"/.exec(svg)![1]);
  // Four bytes for each pixel, all 255: an opaque white square.
  const pixels = new Uint8ClampedArray(side * side * 4).fill(255);
  // The pattern asks for x and y, which the white background lacks, so only the dark runs are
  // painted.
  for (const [, x, y, width, height] of svg.matchAll(/<rect x="(\d+)" y="(\d+)" width="(\d+)" height="(\d+)"\/>/g)) {
    for (let row = Number(y); row < Number(y) + Number(height); row += 1) {
      // Clears red, green and blue but leaves alpha at 255. With a side of 203, the pixel in row
      // 2, column 3 starts at byte (2 * 203 + 3) * 4 = 1636.
      for (let column = Number(x); column < Number(x) + Number(width); column += 1) pixels.fill(0, (row * side + column) * 4, (row * side + column) * 4 + 3);
    }
  }
  expect(jsQR(pixels, side, side)?.data).toBe(text);
});

test("modules are whole pixels with four of them around the code", () => {
  const matrix = qrMatrix("1234567890")!;
  expect(matrix).toHaveLength(21);
  // 21 modules and two borders of 4 make 29. 220 / 29 rounds down to 7 pixels, so the side is 203
  // and the padding 28. For a size of 10 the cell is raised from 0 to 1, and the drawing grows to
  // 29.
  expect(qrLayout(matrix, 220)).toMatchObject({ cell: 7, side: 203, padding: 28 });
  expect(qrLayout(matrix, 10)).toMatchObject({ cell: 1, side: 29, padding: 4 });
});

test("dark modules side by side are one run", () => {
  expect(
    qrRuns([
      [true, false, true, true],
      [false, false, false, false],
      [true, true, true, true],
    ]),
  ).toEqual([
    { row: 0, start: 0, span: 1 },
    { row: 0, start: 2, span: 2 },
    { row: 2, start: 0, span: 4 },
  ]);
});

test("shared files have names that a file system takes", () => {
  expect(reportCsvFileName("2024-04-01", "2024-04-30")).toBe("tovrek-finance-report-2024-04-01_2024-04-30.csv");
  expect(reportPdfFileName("2024-04-01", "2024-04-30")).toBe("finance-report-2024-04-01-2024-04-30.pdf");
  // Blanks and null fall back to "pass". In "#12" the sign becomes a hyphen of its own, hence the
  // two in a row.
  expect(["M-0042", "  ", "#12", null].map(memberPassPdfFileName)).toEqual([
    "tovrek-member-pass-m-0042.pdf",
    "tovrek-member-pass-pass.pdf",
    "tovrek-member-pass--12.pdf",
    "tovrek-member-pass-pass.pdf",
  ]);
});
