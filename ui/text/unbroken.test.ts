/*
 * Splits a sentence at its plain spaces, where a line may end, to see which parts `unbroken` holds
 * together.
 */
import { formatDay, formatTime } from "./display-dates";
import { unbroken } from "./unbroken";

test("a line may end beside a date, a time, a measure or a signed amount, but not within them", () => {
  const text = `Cash · ${formatDay("2024-12-21")}, ${formatTime("2024-12-21T04:30:00Z", "Asia/Kolkata")} · keeping +₹500.00 (-₹20.00 returned) · 1 h 10 min`;
  // `h` is not a unit that it binds, so 1 and h part.
  expect(unbroken(text).split(" ")).toEqual([
    "Cash",
    "·",
    "21\u00a0Dec\u00a02024,",
    "10:00\u00a0am",
    "·",
    "keeping",
    "+\u2060₹500.00",
    "(-\u2060₹20.00",
    "returned)",
    "·",
    "1",
    "h",
    "10\u00a0min",
  ]);
});
