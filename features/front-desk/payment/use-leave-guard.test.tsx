/*
 * Mounts useLeaveGuard in a small route and checks that each way out raises the question before
 * the screen goes. Form stores the hook's latest result in `guard` on every render, so the tests
 * can call its methods without buttons. `listeners` stands in for the system's list of back button
 * handlers and is emptied before each test.
 */
import { act, screen } from "@testing-library/react-native";
import { router } from "expo-router";
import { renderRouter } from "expo-router/testing-library";
import { BackHandler, Text } from "react-native";
import { type LeaveGuard, useLeaveGuard } from "./use-leave-guard";

let guard: LeaveGuard;

function Form() {
  guard = useLeaveGuard(true);
  return <Text>{guard.asking ? "Leave?" : "Form"}</Text>;
}

const Home = () => <Text>Home</Text>;

type Listener = () => boolean | null | undefined;
let listeners: Listener[];

beforeEach(() => {
  listeners = [];
  jest.spyOn(BackHandler, "addEventListener").mockImplementation((_event, press) => {
    const listener = press as Listener;
    // Put at the front, so that `some` asks the latest listener first and stops at the one that
    // returns true.
    listeners.unshift(listener);
    return { remove: () => void listeners.splice(listeners.indexOf(listener), 1) };
  });
});

/** The newest listener first, as the system does it. Gives whether one took the press; otherwise the application closes. */
const pressBackButton = () => listeners.some((listener) => listener() === true);

test.each([
  { way: "the phone's back button", leave: pressBackButton },
  { way: "a swipe or a back link", leave: () => router.back() },
  { way: "a replaced route", leave: () => router.replace("/staff/live") },
])("on a phone, $way asks first, until staff choose to leave", async ({ leave }) => {
  await renderRouter({ "staff/live": Home, form: Form }, { initialUrl: "/staff/live" });
  // Pushed on top of the start route, so there is a screen to go back to.
  await act(async () => router.push("/form"));
  await act(async () => leave());
  expect(screen.getByText("Leave?")).toBeTruthy();
  await act(async () => guard.stay());
  expect(screen.getByText("Form")).toBeTruthy();
  await act(async () => guard.leaveAndKeep());
  expect(screen.getByText("Home")).toBeTruthy();
  expect(screen.queryByText("Form")).toBeNull();
});

test("the phone's back button asks also where there is no screen to go back to", async () => {
  // The form is the first screen here, so the press has to be taken by the guard's own listener.
  await renderRouter({ "staff/live": Home, form: Form }, { initialUrl: "/form" });
  let taken = false;
  await act(async () => {
    taken = pressBackButton();
  });
  expect([taken, screen.queryByText("Leave?")]).toEqual([true, expect.anything()]);
});
