import { spawnSync } from "node:child_process";
import { join } from "node:path";

/** A fixed few, so that the same ones are played on every machine; `npm run histories -- --seeds 5000` plays more. */
test.each([
  { of: "day", seeds: 40 },
  { of: "week", seeds: 8 },
])(
  "every random $of of a gym ends with each save in the books as staff were told",
  ({ of, seeds }) => {
    const root = join(__dirname, "../..");
    const play = ["--import", "tsx", "scripts/histories.ts", "--of", of, "--seeds", String(seeds)];
    const played = spawnSync(process.execPath, play, { cwd: root, encoding: "utf8" });
    expect({ status: played.status, told: played.stdout + played.stderr }).toEqual({
      status: 0,
      told: expect.stringMatching(/^\d+ histories in \d+ s, 0 ended wrong$/m),
    });
  },
  240_000,
);
