/*
 * Checks the charts through what a screen reader is told: the label of the one image on the screen
 * holds the title, the chosen value and its details. Layout and press events are sent to the
 * drawing by hand, since no real layout takes place in a test and the width would stay 0.
 */
import { fireEvent, render, screen } from "@testing-library/react-native";
import { BarChart } from "./bar-chart";
import { DonutChart } from "./donut-chart";
import { TrendChart } from "./trend-chart";

const LABELS = ["Mon", "Tue", "Wed"];

function spoken(): string {
  return screen.getByRole("img").props["aria-label"];
}

/** The drawing is hidden from screen readers, so it is found by what it listens to. */
async function layOut(width: number) {
  await fireEvent(drawing(), "layout", { nativeEvent: { layout: { width, height: 180, x: 0, y: 0 } } });
}

function drawing() {
  return screen.getByTestId("chart-drawing", { includeHiddenElements: true });
}

test("a tap selects the nearest value until the width changes; new values keep it, unless there are too few", async () => {
  await render(<TrendChart title="Visits" values={[4, 9, 7]} labels={LABELS} />);
  await layOut(216);
  expect(spoken()).toBe("Visits: 7 · Wed");
  // At a width of 216 three values stand 100 apart, so (100 - 8) / 100 = 0.92 rounds to index 1.
  await fireEvent.press(drawing(), { nativeEvent: { locationX: 100 } });
  expect(spoken()).toBe("Visits: 9 · Tue");
  await screen.rerender(<TrendChart title="Visits" values={[5, 6, 8]} labels={LABELS} />);
  expect(spoken()).toBe("Visits: 6 · Tue");
  // Index 1 does not exist in a list of one, so the tap counts as none and the last value is
  // chosen.
  await screen.rerender(<TrendChart title="Visits" values={[5]} labels={LABELS} />);
  expect(spoken()).toBe("Visits: 5 · Mon");
  // The tapped index is still held and would fit three values again; it is the new width that
  // clears it and brings back the last one.
  await screen.rerender(<TrendChart title="Visits" values={[5, 6, 8]} labels={LABELS} />);
  await layOut(300);
  expect(spoken()).toBe("Visits: 8 · Wed");
});

// No layout is sent: the words do not depend on a width.
test("a comparison counts only with as many values", async () => {
  await render(<BarChart title="Visits" values={[4, 9]} compare={{ label: "last week", values: [3, 1200] }} />);
  expect(spoken()).toBe("Visits: 9 · last week 1,200");
  await screen.rerender(<BarChart title="Visits" values={[4, 9]} compare={{ label: "last week", values: [3] }} />);
  expect(spoken()).toBe("Visits: 9");
});

test("a chart without values says so", async () => {
  await render(<BarChart title="Visits" values={[]} />);
  // `expect.anything()` does not match null, so this fails if the text is not found.
  expect([spoken(), screen.queryByText("Nothing to plot for this period yet.")]).toEqual(["Visits: no data", expect.anything()]);
});

test("a ring names its total and whole percents that add up", async () => {
  const slices = ["Cash", "Card", "Transfer"].map((label) => ({ label, value: 1 }));
  await render(<DonutChart title="Payments" slices={slices} />);
  // Three equal thirds round to 33 each, 99 together; the first slice gets the missing percent.
  expect(spoken()).toBe("Payments: total 3; Cash 34%, Card 33%, Transfer 33%");
  // A negative value counts as 0, which leaves no total to show.
  await screen.rerender(<DonutChart title="Payments" slices={[{ label: "Cash", value: -2 }]} />);
  expect([spoken(), screen.queryByText("Total")]).toEqual(["Payments: no data", null]);
});

// The label alone cannot tell the two Gold rows apart. After the order is turned round, each value
// must still stand beside its own percent of the total, 10.
test("two slices of one label keep their own rows when their order changes", async () => {
  const [gold, old, other] = [
    { label: "Gold", value: 5 },
    { label: "Gold", value: 3 },
    { label: "Silver", value: 2 },
  ];
  await render(<DonutChart title="Plans" slices={[gold!, old!, other!]} />);
  await screen.rerender(<DonutChart title="Plans" slices={[other!, old!, gold!]} />);
  expect(screen.getAllByText(/ · \d+%$/).map(({ props }) => props.children)).toEqual(["2 · 20%", "3 · 30%", "5 · 50%"]);
});
