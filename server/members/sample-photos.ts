/*
 * Gives a few active members a recorded consent and a photo, both entered as the owner at the
 * moment the member was created. The picture is drawn in code: portrait works out the pixels row
 * by row and has chunk wrap them into the parts of a PNG file, which is then uploaded as base64.
 * Consent comes before the upload for each member.
 */
import { crc32, deflateSync } from "node:zlib";
import type { SampleGymSeed } from "@/server/calls/gym-seed";
import { members } from "@/server/records/members/member";

const EVERY = 5;
const PHOTOS = 6;
const SIDE = 96;

type Colour = readonly [red: number, green: number, blue: number];

const CLOTHES: readonly Colour[] = [
  [14, 116, 144],
  [180, 83, 9],
  [21, 128, 61],
  [109, 40, 217],
];
const SKIN: Colour = [196, 145, 108];
const WALL: Colour = [226, 232, 240];

/** Some members agreed to a photo. */
export function seedSamplePhotos({ as, records, owner }: SampleGymSeed): void {
  // Keeps the positions 0, 5, 10 and so on among the active members, of whom the loop then takes
  // six at most.
  const active = records.where(members, { status: "active" }).filter((_, index) => index % EVERY === 0);
  for (const [index, { id: memberId, createdAt }] of active.slice(0, PHOTOS).entries()) {
    const { recordConsent, upload } = as(owner, createdAt).memberPhotos;
    recordConsent({ memberId });
    // The index counts the chosen members, so the fifth photo (4 % 4 = 0) has the first colour
    // again.
    upload({ memberId, contentType: "image/png", base64: portrait(CLOTHES[index % CLOTHES.length] ?? SKIN).toString("base64") });
  }
}

/** Head and shoulders before a plain wall, as a PNG file. */
function portrait(clothes: Colour): Buffer {
  const isWithin = (x: number, y: number, [left, top, radius]: readonly [number, number, number]) => (x - left) ** 2 + (y - top) ** 2 < radius ** 2;
  const lines = Array.from({ length: SIDE }, (_, y) => {
    const dots = Array.from({ length: SIDE }, (__, x) => (isWithin(x, y, [48, 38, 18]) ? SKIN : isWithin(x, y, [48, 98, 38]) ? clothes : WALL));
    // A PNG row opens with its filter byte, here 0 for no filter, so a row takes 1 + 96 * 3 = 289
    // bytes.
    return [0, ...dots.flat()];
  });
  const header = Buffer.alloc(13);
  header.writeUInt32BE(SIDE, 0);
  header.writeUInt32BE(SIDE, 4);
  // Eight bits a channel and colour type 2, which is RGB without alpha. The last three bytes stay
  // 0 from alloc.
  header.set([8, 2], 8);
  const signature = Buffer.from([0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a]);
  return Buffer.concat([signature, chunk("IHDR", header), chunk("IDAT", deflateSync(Buffer.from(lines.flat()))), chunk("IEND", Buffer.alloc(0))]);
}

/**
 * The length counts the data alone, while the checksum covers the name as well.
 */
function chunk(name: string, data: Buffer): Buffer {
  const named = Buffer.concat([Buffer.from(name, "latin1"), data]);
  const [length, checksum] = [Buffer.alloc(4), Buffer.alloc(4)];
  length.writeUInt32BE(data.length);
  checksum.writeUInt32BE(crc32(named));
  return Buffer.concat([length, named, checksum]);
}
