import { DATE_PATTERN } from "@/contracts/fields/typed-texts";
import { businessDateAt } from "@/server/store/business-dates";
import { CLOCK_SKEW } from "@/server/store/clock";
import { refuse } from "@/server/store/refusal";
import type { GymCall } from "./call";

/** Every field in which a caller says when money moved or was owed. */
const MONEY_TIMES = ["reportedMoneyAt", "actualMoneyAt", "creditedAt", "incurredOn", "cutoverDate"];

/** Money of a mistyped year would be missing from every report until that year comes. */
export function refuseFutureMoney({ now, gym }: Pick<GymCall, "now" | "gym">, input: object): void {
  const latest = Date.parse(now) + CLOCK_SKEW;
  const isLater = (told: string) => (DATE_PATTERN.test(told) ? told > businessDateAt(latest, gym.timezone) : Date.parse(told) > latest);
  const told = Object.entries(input).filter(([field, value]) => MONEY_TIMES.includes(field) && typeof value === "string");
  if (told.some(([, value]) => isLater(value))) refuse(400, "Money cannot be dated in the future.");
}
