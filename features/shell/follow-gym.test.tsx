/*
 * Runs the tab layout in a real router to see what becomes of a tab's screens when another gym is
 * chosen from a different tab. Each case opens a stack of links in the members tab, moves to More,
 * switches from gym a to gym b and goes back. What is then on top, and with which params, is the
 * result.
 */
import { useLocalSearchParams } from "expo-router";
import { Tabs } from "expo-router/js-tabs";
import { act, renderRouter, screen, testRouter } from "expo-router/testing-library";
import { Text } from "react-native";
import { clearSelectedBusinessId, setSelectedBusinessId } from "@/auth/selected-gym";
import { TabStackLayout } from "./tab-stack-layout";

// The selected gym is kept outside the rendered tree, so without this it would carry over into the
// next case.
afterEach(() => act(async () => clearSelectedBusinessId()));

test.each([
  { rule: "a list shows the chosen gym's members", opened: ["/members?businessId=a&segment=expired"], shown: "/members", params: { businessId: "b" } },
  {
    rule: "a new member is one of the chosen gym",
    opened: ["/members?businessId=a", "/members/add?businessId=a"],
    shown: "/members/add",
    params: { businessId: "b" },
  },
  {
    rule: "a record goes with all that was opened from it, and the list below is that of the chosen gym",
    opened: ["/members?businessId=a", "/members/ana?businessId=a", "/members/check-in/ana?businessId=a"],
    shown: "/members",
    params: { businessId: "b" },
  },
  { rule: "a record without a list below gives way to one", opened: ["/members/ana?businessId=a"], shown: "/members", params: { businessId: "b" } },
  {
    rule: "a record of the chosen gym stays, whatever it was opened from",
    opened: ["/members/ana?businessId=a", "/members/ben?businessId=b"],
    shown: "/members/ben",
    params: { memberId: "ben", businessId: "b" },
  },
])("$rule", async ({ opened, shown, params }) => {
  // Set before rendering, so that the later choice is a switch from one gym to another and not a
  // first selection.
  setSelectedBusinessId("a");
  const routes = {
    _layout: () => (
      <Tabs backBehavior="history">
        <Tabs.Screen name="members" />
        <Tabs.Screen name="more" />
      </Tabs>
    ),
    "members/_layout": TabStackLayout,
    "members/index": Place,
    "members/add": Place,
    "members/[memberId]": Place,
    "members/check-in/[memberId]": Place,
    more: () => <Text>More</Text>,
  };
  await renderRouter(routes, { initialUrl: opened[0] });
  // Pushed one after the other, so the last link is on top and the earlier ones lie below it.
  for (const link of opened.slice(1)) await testRouter.push(link);
  await testRouter.navigate("/more");
  await act(async () => setSelectedBusinessId("b"));
  // The members stack is rebuilt behind this tab, and staff must not be pulled away from where
  // they are.
  expect(screen).toHavePathname("/more");
  await testRouter.back();
  expect(screen).toHavePathname(shown);
  // All params are compared, so a filter left over from the old gym, such as `segment=expired`,
  // would fail the case.
  expect(JSON.parse(screen.getByTestId("params").props.children)).toEqual(params);
});

/**
 * Stands in for every screen and prints its params as one JSON text, which the test reads back.
 */
function Place() {
  return <Text testID="params">{JSON.stringify(useLocalSearchParams())}</Text>;
}
