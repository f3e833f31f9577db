/*
 * Fills the sample gym with body measurements for up to 25 active members. For each member it
 * walks from the oldest date to the latest, records the values through the reception's calls at
 * that time, and then shifts them a little for the next round.
 */
import type { SampleGymSeed } from "@/server/calls/gym-seed";
import { instantOn } from "@/server/calls/sample-times";
import { members } from "@/server/records/members/member";
import { addDays } from "@/server/store/business-dates";

const WEEKS_APART = 4;

/** The first members are measured every four weeks, so their charts have a line to show; one entry was corrected. */
export function seedSampleMeasurements({ as, records, random, today, gym, staff }: SampleGymSeed): void {
  for (const [index, { id: memberId }] of records.where(members, { status: "active" }).slice(0, 25).entries()) {
    let weightKg = random.between(58, 104);
    let waistCm = Math.round(weightKg * 1.08);
    let bodyFatPct = random.between(18, 31);
    const armCm = random.between(27, 38);
    // Weeks run 20, 16, 12, 8, 4, 0, which makes six measurements, from 142 days ago to 2 days
    // ago.
    for (let weeks = 5 * WEEKS_APART; weeks >= 0; weeks -= WEEKS_APART) {
      const measuredOn = addDays(today, -7 * weeks - 2);
      const isMistyped = index === 0 && weeks === WEEKS_APART;
      const values = {
        weightKg,
        // Not everything is measured each time.
        waistCm: random.chance(0.8) ? waistCm : null,
        chestCm: random.chance(0.4) ? waistCm + 9 : null,
        armCm: random.chance(0.4) ? armCm : null,
        bodyFatPct: random.chance(0.6) ? bodyFatPct : null,
        note: index === 0 && weeks === 0 ? "Weighed after training; feels stronger on the stairs." : null,
      };
      // The mistyped entry is stored 10 kg too high; values keeps the right weight for the
      // correction on the next morning.
      const { measurement } = as(staff.reception, instantOn(measuredOn, 18 * 60, gym.timezone)).bodyMeasurements.create({
        memberId,
        ...values,
        weightKg: isMistyped ? weightKg + 10 : weightKg,
      });
      const nextMorning = instantOn(addDays(measuredOn, 1), 9 * 60, gym.timezone);
      if (isMistyped)
        as(staff.reception, nextMorning).bodyMeasurements.correct({ memberId, measurementId: measurement.id, expectedRevisionNo: 1, measuredOn, ...values });
      // Subtracting between -0.3 and 1.4 kg makes the weight fall on the whole with some small
      // rises. Rounding keeps one decimal.
      weightKg = Math.round((weightKg - random.between(-3, 14) / 10) * 10) / 10;
      waistCm = Math.round((waistCm - random.between(-2, 12) / 10) * 10) / 10;
      bodyFatPct = Math.round((bodyFatPct - random.between(-1, 7) / 10) * 10) / 10;
    }
  }
}
