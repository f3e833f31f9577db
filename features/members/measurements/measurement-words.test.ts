/*
 * Checks the words for the latest values against short histories, which come newest first as
 * `latestValues` expects.
 */
import type { MemberMeasurement } from "@/features/members/record/member-record";
import { latestValues } from "./measurement-words";

const entry = (id: string, weightKg: number, waistCm: number | null = null) =>
  ({ id, weightKg, waistCm, chestCm: null, armCm: null, bodyFatPct: null }) as MemberMeasurement;

// In the third case 71.5 − 70 gives +1.5, and 71.5 − 74.25 = −2.75 is shown as −2.8. The middle
// entry has no waist, so 80 is compared only with the first, 84.
test.each([
  { rule: "a single entry has nothing to compare", entries: [entry("a", 72)], values: ["72 kg"] },
  { rule: "noise of the scales is no change", entries: [entry("b", 72.04), entry("a", 72)], values: ["72.04 kg"] },
  {
    rule: "the change since the entry before and since the first one",
    entries: [entry("c", 71.5, 80), entry("b", 70), entry("a", 74.25, 84)],
    values: ["71.5 kg (+1.5 kg since previous, −2.8 kg since first)", "80 cm (−4.0 cm since first)"],
  },
  { rule: "a metric that the newest entry lacks is left out", entries: [entry("b", 70), entry("a", 70, 84)], values: ["70 kg"] },
])("$rule", ({ entries, values }) => expect(latestValues(entries).map(({ value }) => value)).toEqual(values));
