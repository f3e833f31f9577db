import { escapeHtml } from "./escape-html";
import { qrLayout, qrMatrix } from "./qr-layout";

type PassInput = {
  /** What the code holds. */
  token: string;
  displayName: string | null | undefined;
  memberNumber: string | null | undefined;
  generatedAt: string;
};

const STYLE = `body{font-family:sans-serif;color:#111;text-align:center}
h1{font-size:20px}
.note{font-size:12px;color:#333}`;

/** The printable page of a member pass; null when the token cannot be drawn. */
export function buildPassHtml({ token, displayName, memberNumber, generatedAt }: PassInput): string | null {
  const code = buildQrSvg(token);
  if (!code) return null;
  return `<!DOCTYPE html>
<html lang="en"><head><meta charset="utf-8"><title>Member pass</title><style>${STYLE}</style></head><body>
<h1>Member pass</h1>
<p>${escapeHtml(displayName)} · ${escapeHtml(memberNumber)}</p>
${code}
<p class="note">Present this code at reception. If lost, ask reception to replace the pass.</p>
<p class="note">Generated ${escapeHtml(generatedAt)}. Internal Tovrek records. Not a statutory document.</p>
</body></html>`;
}

/** Dark on white in every scheme, or scanners would miss it; null when the text cannot be drawn. */
export function buildQrSvg(text: string, size = 220): string | null {
  const matrix = qrMatrix(text);
  if (!matrix) return null;
  const { cell, side, padding, runs } = qrLayout(matrix, size);
  const cells = runs.map(({ row, start, span }) => `<rect x="${padding + start * cell}" y="${padding + row * cell}" width="${span * cell}" height="${cell}"/>`);
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${side}" height="${side}" viewBox="0 0 ${side} ${side}"><rect width="${side}" height="${side}" fill="#fff"/>${cells.join("")}</svg>`;
}
