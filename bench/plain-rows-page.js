/*
 * Offers a global function that a benchmark calls in the browser to have React alone draw simple
 * rows, with nothing of the application around them.
 */
import { createElement as draw } from "react";
import { createRoot } from "react-dom/client";

const root = createRoot(document.getElementById("root"));

/** Draws new rows in each of so many frames. */
globalThis.drawRows = async ({ rows, frames }) => {
  for (let frame = 0; frame < frames; frame += 1) {
    // The frame is part of the key: "0 3" and "1 3" are different rows, so React builds row 3 anew
    // instead of updating it.
    root.render(Array.from({ length: rows }, (_, row) => draw(Row, { key: `${frame} ${row}`, name: `Member ${frame}`, number: row })));
    await new Promise(requestAnimationFrame);
  }
};

function Row({ name, number }) {
  return draw(
    "div",
    { role: "button", "aria-label": `${name}, ${number}`, className: "row" },
    draw("div", { className: "initial" }, name.slice(0, 1)),
    draw("div", { className: "texts" }, draw("div", null, name), draw("div", null, `M-${number} · until tomorrow`)),
    draw("div", null, "Active"),
  );
}
