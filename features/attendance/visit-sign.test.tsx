/*
 * Checks that the sign leaves out the date only for a visit on the gym's current day.
 */
import { render, screen } from "@testing-library/react-native";
import { setGymTimeZone } from "@/ui/text/gym-time-zone";
import { KEPT_SIGNS } from "./decide-visit-sign";
import { VisitSign } from "./visit-sign";

// The fixed now is 11:30 am on 8 March in Kolkata, five and a half hours ahead of UTC. 19:00 UTC
// on the 7th is already the 8th there, 18:00 is not.
test.each([
  { at: "2031-03-07T19:00:00Z", shown: "12:30 am" },
  { at: "2031-03-07T18:00:00Z", shown: "7 Mar 2031, 11:30 pm" },
])("a visit names its day unless it is today's at the gym: $shown", async ({ at, shown }) => {
  jest.useFakeTimers({ now: Date.parse("2031-03-08T06:00:00Z"), doNotFake: ["nextTick", "setImmediate", "queueMicrotask"] });
  setGymTimeZone("Asia/Kolkata");
  await render(<VisitSign name="Rani Paul" at={at} sign={KEPT_SIGNS.sent} />);
  expect(screen.getByText(shown)).toBeTruthy();
  jest.useRealTimers();
});
