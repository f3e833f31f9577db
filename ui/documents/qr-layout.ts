import qrcode from "qrcode-generator";

/** The blank border of a drawn code, in modules on each side. */
export const QR_QUIET_ZONE = 4;

/** Error correction L, by the two bits that stand for it inside a code. */
export const QR_ERROR_CORRECTION_LEVEL = 1;

/** The generator's own names for the levels. */
const GENERATOR_LEVELS = { 0: "M", 1: "L", 2: "H", 3: "Q" } as const;

/** Rows of modules from the top; true is dark. */
type QrMatrix = readonly (readonly boolean[])[];

/** A horizontal stretch of dark modules. */
export type QrRun = { row: number; start: number; span: number };

export type QrLayout = {
  /** Pixels of one module. */
  cell: number;
  /** Pixels of the whole square with its quiet zone. */
  side: number;
  /** Pixels of the quiet zone. */
  padding: number;
  runs: QrRun[];
};

/** Null for a text that no code can hold. */
export function qrMatrix(text: string): QrMatrix | null {
  if (!text) return null;
  try {
    const code = qrcode(0, GENERATOR_LEVELS[QR_ERROR_CORRECTION_LEVEL]);
    // The generator takes each character for one byte.
    code.addData(String.fromCharCode(...new TextEncoder().encode(text)));
    code.make();
    const modules = Array.from({ length: code.getModuleCount() }, (_, index) => index);
    return modules.length > 0 ? modules.map((row) => modules.map((column) => code.isDark(row, column))) : null;
  } catch {
    return null;
  }
}

export function qrRuns(matrix: QrMatrix): QrRun[] {
  const runs: QrRun[] = [];
  matrix.forEach((modules, row) => {
    modules.forEach((dark, column) => {
      if (!dark) return;
      if (column > 0 && modules[column - 1]) runs.at(-1)!.span += 1;
      else runs.push({ row, start: column, span: 1 });
    });
  });
  return runs;
}

/** Whole pixels for each module, so that no edge is blurred; larger than `size` only when a module would fall below one pixel. */
export function qrLayout(matrix: QrMatrix, size: number): QrLayout {
  const modules = matrix.length + 2 * QR_QUIET_ZONE;
  const cell = Math.max(1, Math.floor(size / modules));
  return { cell, side: cell * modules, padding: cell * QR_QUIET_ZONE, runs: qrRuns(matrix) };
}
