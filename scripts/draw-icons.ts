import { mkdirSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { PNG } from "pngjs";
import { PROJECT_ROOT } from "./project-root";

/** Draws the application's mark, a barbell that makes a T, into `assets/images`. Run it after a change: `npx tsx scripts/draw-icons.ts`. */
type Bar = { x: number; y: number; width: number; height: number };

/** In a square of side 1 around the middle. */
const MARK: Bar[] = [
  { x: 0, y: -0.22, width: 0.96, height: 0.1 },
  ...[-1, 1].flatMap((side) => [
    { x: side * 0.27, y: -0.22, width: 0.11, height: 0.46 },
    { x: side * 0.41, y: -0.22, width: 0.09, height: 0.3 },
  ]),
  { x: 0, y: 0.115, width: 0.15, height: 0.67 },
];

const DARK = "#0a0f1c";
const BRIGHT = "#3dd6ff";
const DEEP = "#0e7490";

const folder = join(PROJECT_ROOT, "assets/images");
mkdirSync(folder, { recursive: true });
draw("icon.png", { side: 1024, scale: 0.62, mark: BRIGHT, background: DARK });
// Android cuts a shape of its own out of the middle two thirds.
draw("adaptive-icon.png", { side: 1024, scale: 0.42, mark: BRIGHT });
draw("splash.png", { side: 480, scale: 1, mark: DEEP });
draw("splash-dark.png", { side: 480, scale: 1, mark: BRIGHT });

function draw(name: string, { side, scale, mark, background }: { side: number; scale: number; mark: string; background?: string }): void {
  const image = new PNG({ width: side, height: side });
  const [front, back] = [rgb(mark), rgb(background ?? mark)];
  for (let index = 0; index < side * side; index += 1) {
    const [x, y] = [index % side, Math.floor(index / side)].map((place) => (place + 0.5 - side / 2) / (side * scale)) as [number, number];
    const nearest = Math.min(...MARK.map((bar) => distanceTo(bar, x, y)));
    const cover = Math.min(1, Math.max(0, 0.5 - nearest * side * scale));
    const colour = background ? front.map((value, channel) => Math.round(value * cover + back[channel]! * (1 - cover))) : front;
    image.data.set([...colour, background ? 255 : Math.round(cover * 255)], index * 4);
  }
  writeFileSync(join(folder, name), PNG.sync.write(image, background ? { colorType: 2 } : {}));
}

/** From a bar with round corners; negative inside it. */
function distanceTo({ x: middleX, y: middleY, width, height }: Bar, x: number, y: number): number {
  const radius = 0.035;
  const [across, along] = [Math.abs(x - middleX) - width / 2 + radius, Math.abs(y - middleY) - height / 2 + radius];
  return Math.hypot(Math.max(across, 0), Math.max(along, 0)) + Math.min(Math.max(across, along), 0) - radius;
}

function rgb(hex: string): number[] {
  return [1, 3, 5].map((start) => Number.parseInt(hex.slice(start, start + 2), 16));
}
