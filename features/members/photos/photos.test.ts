/*
 * Pins down the rules for member photos: the letters that stand in for a picture, how long an
 * address counts, which answers mean that there is no photo, how many jobs run at once, and the
 * order of steps in a capture. Jobs and steps are small functions that note their turn in an
 * array, so no picker, dialog or server takes part.
 */
import { captureMemberPhotoWithConsent } from "./capture-with-consent";
import { createConcurrencyLimiter } from "./concurrency-limiter";
import { isDefinitiveNoPhoto, isFreshPhotoUrl, memberInitials } from "./photo-rules";

test.each([
  ["  asha   devi  rao ", "AR"],
  ["élodie", "É"],
  ["24/7", "?"],
  ["", "?"],
  ["Ravi 2", "R"],
])("the initials of %j are %s", (name, initials) => expect(memberInitials(name)).toBe(initials));

test("an address counts until its last moment, and only a clear answer means no photo", () => {
  // The expiry is in seconds and the clock in milliseconds: 101 is 101,000 and lies ahead of
  // 100,000, while 100 falls on the very moment and is over. NaN counts as expired.
  expect([isFreshPhotoUrl(101, 100_000), isFreshPhotoUrl(100, 100_000), isFreshPhotoUrl(Number.NaN, 0)]).toEqual([true, false, false]);
  expect([{ status: 404 }, { code: "FORBIDDEN" }, { status: 500 }, {}, "404"].map(isDefinitiveNoPhoto)).toEqual([true, true, false, false, false]);
});

test("ten jobs under a limit of four start in order, one for each that ends, failures included", async () => {
  const run = createConcurrencyLimiter(4);
  const started: number[] = [];
  // Holds what ends each started job, so that the test decides when a place becomes free.
  const ends: (() => void)[] = [];
  const jobs = Array.from({ length: 10 }, (_, index) =>
    run(async () => {
      started.push(index);
      await new Promise<void>((resolve) => ends.push(resolve));
      if (index === 0) throw new Error("no answer");
      return index;
    }).catch(() => "failed"),
  );
  await Promise.resolve();
  expect(started).toEqual([0, 1, 2, 3]);
  ends[0]!();
  // Job 0 throws, and its place must still pass on to job 4.
  await jobs[0];
  expect(started).toEqual([0, 1, 2, 3, 4]);
  // Ending a job twice does nothing, so each round may call them all; the timer then lets waiting
  // jobs start.
  while (ends.length < 10 || started.length < 10) {
    for (const end of ends) end();
    await new Promise((resolve) => setTimeout(resolve));
  }
  for (const end of ends) end();
  expect(await Promise.all(jobs)).toEqual(["failed", 1, 2, 3, 4, 5, 6, 7, 8, 9]);
});

test.each([
  { rule: "nothing picked asks nothing", photo: null, agreed: true, outcome: "cancelled", steps: ["pick"] },
  { rule: "without consent nothing is sent", photo: "jpeg", agreed: false, outcome: "declined", steps: ["pick", "confirm"] },
  { rule: "consent comes before the upload", photo: "jpeg", agreed: true, outcome: "saved", steps: ["pick", "confirm", "consent", "upload jpeg"] },
])("$rule", async ({ photo, agreed, outcome, steps }) => {
  const seen: string[] = [];
  const note = async <Result>(step: string, result: Result) => {
    seen.push(step);
    return result;
  };
  const capture = captureMemberPhotoWithConsent({
    pick: () => note("pick", photo),
    confirm: () => note("confirm", agreed),
    recordConsent: () => note("consent", null),
    upload: (sent) => note(`upload ${sent}`, null),
  });
  expect([await capture, seen]).toEqual([outcome, steps]);
});
