import { spawnSync } from "node:child_process";
import { join } from "node:path";

/** A fixed few, so that the same ones are played on every machine; `npm run histories -- --seeds 5000` plays more. */
test("random days of two phones end with every save in the books once", () => {
  const root = join(__dirname, "../..");
  const played = spawnSync(process.execPath, ["--import", "tsx", "scripts/histories.ts", "--seeds", "40"], { cwd: root, encoding: "utf8" });
  expect({ status: played.status, told: played.stdout + played.stderr }).toEqual({
    status: 0,
    told: expect.stringMatching(/^\d+ histories in \d+ s, 0 ended wrong$/m),
  });
}, 240_000);
