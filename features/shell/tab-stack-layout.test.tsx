/*
 * Checks what a change of the chosen gym and a press on the open tab do to the stack of screens in
 * a tab that `TabStackLayout` lays out. A small router with two tabs stands in for the app, and
 * each screen of its members tab is the same `Place`, which prints its route params and has one
 * field. The path tells which screen is in front, the printed params tell which screens are still
 * in the stack, and text in the field makes a screen count as one with an entry.
 */
import { useLocalSearchParams } from "expo-router";
import { Tabs } from "expo-router/js-tabs";
import { act, fireEvent, renderRouter, screen, testRouter } from "expo-router/testing-library";
import { useState } from "react";
import { Pressable, Text } from "react-native";
import { clearSelectedBusinessId, setSelectedBusinessId } from "@/auth/selected-gym";
import { Field } from "@/ui/forms/field";
import { TabStackLayout } from "./tab-stack-layout";
import { useBackToList } from "./way-back";

// The selection is kept outside the rendered tree, so without this the gym of one test would still
// be chosen in the next.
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
  // `open` selects gym "a", so the step to "b" below is a real change in each case.
  await open(opened);
  // The gym changes while the other tab is in front, so the members tab has to follow unseen and
  // is looked at only after the way back.
  await testRouter.navigate("/more");
  await act(async () => setSelectedBusinessId("b"));
  expect(screen).toHavePathname("/more");
  await testRouter.back();
  expect(screen).toHavePathname(shown);
  // The comparison is exact: in the first case `segment=expired` must be gone, not just the gym
  // replaced.
  expect(JSON.parse(screen.getByTestId("params").props.children)).toEqual(params);
});

test.each([
  { rule: "the list as it was left", opened: ["/members?segment=expired", "/members/ana"], params: { segment: "expired" } },
  { rule: "a list of its own below a record that a link has opened", opened: ["/members/ana"], params: {} },
  { rule: "the same when more was opened since", opened: ["/members/ana", "/members/ben", "/members/check-in/ben"], params: {} },
  { rule: "a list of the chosen gym", opened: ["/members?businessId=b", "/members/ana"], params: {} },
])("a press on the open tab leads to its first screen: $rule", async ({ opened, params }) => {
  await open(opened);
  await pressTab();
  expect(screen).toHavePathname("/members");
  // Hidden screens count here, so a list with one element proves that nothing is left in the stack
  // above or below the first screen.
  const places = screen.getAllByTestId("params", { includeHiddenElements: true });
  expect(places.map(({ props }) => JSON.parse(props.children))).toEqual([params]);
});

test("it leads no further than to a screen on which something is entered", async () => {
  await open(["/members", "/members/ana"]);
  await fireEvent.changeText(screen.getByLabelText("Note"), "Called, no answer");
  await testRouter.push("/members/check-in/ana");
  await pressTab();
  // The note on the record below stops the press there: only the check-in screen above it goes.
  expect(screen).toHavePathname("/members/ana");
  await pressTab();
  // Now the screen with the entry is in front itself, and another press leaves the stack as it is.
  expect(screen).toHavePathname("/members/ana");
  // An emptied field no longer holds its screen, so the next press gets through to the list.
  await fireEvent.changeText(screen.getByDisplayValue("Called, no answer"), "");
  await pressTab();
  expect(screen).toHavePathname("/members");
});

test("a button that leads back to the list takes nothing away that is entered on the way there", async () => {
  const pressBack = () => fireEvent.press(screen.getByText("Back to members"));
  await open(["/members", "/members/add"]);
  await fireEvent.changeText(screen.getByLabelText("Note"), "Rani");
  await testRouter.push("/members/ana");
  // The form with "Rani" lies between this record and the list, so a second list is pushed on top:
  // list, form, record, list.
  await pressBack();
  expect(screen).toHavePathname("/members");
  await testRouter.push("/members/ben");
  await pressBack();
  // From the second record nothing entered lies above the nearest list, so only that record is
  // dismissed and the four screens from before remain.
  expect(screen.getAllByTestId("params", { includeHiddenElements: true })).toHaveLength(4);
  await pressTab();
  expect(screen).toHavePathname("/members/add");
  expect(screen.getByLabelText("Note")).toHaveDisplayValue("Rani");
});

const pressTab = () => fireEvent.press(screen.getByRole("button", { name: /^members, tab/ }));

/**
 * The first link starts the router and so has no list below it unless it is the list; the others
 * are pushed on top in order. The gym is selected before the first render, so that the screens
 * mount with it.
 */
async function open([first, ...others]: string[]) {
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
  await renderRouter(routes, { initialUrl: first });
  for (const link of others) await testRouter.push(link);
}

function Place() {
  const [note, setNote] = useState("");
  const backToList = useBackToList();
  return (
    <>
      <Pressable onPress={() => backToList("/members")}>
        <Text>Back to members</Text>
      </Pressable>
      <Text testID="params">{JSON.stringify(useLocalSearchParams())}</Text>
      <Field label="Note" value={note} onChangeText={setNote} />
    </>
  );
}
