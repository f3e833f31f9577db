/*
 * Renders the guard in a small router with its decision mocked as blocked, and follows the way
 * back. The screen is tried with and without an outer `AboveBackHome`, and must offer exactly one
 * way home in both cases.
 */
import { Stack } from "expo-router";
import { fireEvent, renderRouter, screen, testRouter } from "expo-router/testing-library";
import { Text } from "react-native";
import { AboveBackHome } from "./back-home";
import { readScopeEntry } from "./read-scope-entry";
import { RouteScopeGuard } from "./route-scope-guard";

jest.mock("./read-scope-entry", () => ({ readScopeEntry: jest.fn() }));

const payment = (
  <RouteScopeGuard accountId="account" businessId="gym">
    <Text>Payment</Text>
  </RouteScopeGuard>
);

test.each([
  ["a screen without a way home", payment],
  ["a screen that has its own", <AboveBackHome key="own">{payment}</AboveBackHome>],
])("from a blocked gym in %s one way back leads to the tabs that are open already", async (_, screenOfGym) => {
  jest.mocked(readScopeEntry).mockResolvedValue("blocked-unsent");
  const routes = {
    "staff/live/_layout": () => <Stack />,
    "staff/live/(tabs)/_layout": () => <Stack />,
    "staff/live/(tabs)/index": () => <Text>Live staff home</Text>,
    "staff/live/payments/record": () => screenOfGym,
  };
  // Starting at home and then pushing puts the tabs beneath the payment screen, as they are when a
  // link is followed from there.
  await renderRouter(routes, { initialUrl: "/staff/live" });
  await testRouter.push("/staff/live/payments/record");
  const back = await screen.findByRole("button", { name: "Back to live staff home" });
  expect(screen.queryByText("Payment")).toBeNull();
  await fireEvent.press(back);
  expect(screen).toHavePathname("/staff/live");
  // Hidden screens count too: a second home put on top of the first would make this two.
  expect(screen.getAllByText("Live staff home", { includeHiddenElements: true })).toHaveLength(1);
});
