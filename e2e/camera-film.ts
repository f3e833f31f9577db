/*
 * Draws a text as a QR code into a short Y4M film and starts a browser that plays it as its
 * camera. Browser and film last as long as the callback runs, and go even when it throws.
 */
import { rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { type Browser, chromium } from "@playwright/test";
import qrcode from "qrcode-generator";
import { findBrowser } from "../scripts/find-browser";

/** Lends a browser before whose camera somebody holds that text as a QR code. */
export async function withCameraShowing(text: string, use: (browser: Browser) => Promise<void>): Promise<void> {
  // The process id keeps test workers that run side by side off each other's film.
  const film = join(tmpdir(), `qr-camera-${process.pid}.y4m`);
  writeFileSync(film, filmOf(text));
  const browser = await chromium.launch({
    executablePath: await findBrowser(),
    args: ["--use-fake-ui-for-media-stream", "--use-fake-device-for-media-stream", `--use-file-for-fake-video-capture=${film}`],
  });
  try {
    await use(browser);
  } finally {
    await browser.close();
    rmSync(film);
  }
}

/** One grey frame, which the browser's make-believe camera shows for ever. */
function filmOf(text: string): Buffer {
  // Type 0 lets the library pick the smallest code that fits, so the module count is known only
  // after `make`.
  const code = qrcode(0, "M");
  code.addData(text);
  code.make();
  const [width, height, cell] = [640, 480, 12];
  // A code of 21 modules is 252 pixels wide, which gives left 194 and top 114.
  const [left, top] = [width, height].map((side) => Math.floor((side - code.getModuleCount() * cell) / 2)) as [number, number];
  const light = Buffer.alloc(width * height, 235);
  for (let y = 0; y < height; y++) {
    for (let x = 0; x < width; x++) {
      const [row, column] = [Math.floor((y - top) / cell), Math.floor((x - left) / cell)];
      const inside = Math.min(row, column) >= 0 && Math.max(row, column) < code.getModuleCount();
      if (inside && code.isDark(row, column)) light[y * width + x] = 16;
    }
  }
  // In 4:2:0 the two colour planes together take half as many bytes as the brightness; 128 means
  // no colour.
  const frame = Buffer.concat([Buffer.from("FRAME\n"), light, Buffer.alloc((width * height) / 2, 128)]);
  return Buffer.concat([Buffer.from(`YUV4MPEG2 W${width} H${height} F10:1 Ip A1:1 C420jpeg\n`), frame, frame]);
}
