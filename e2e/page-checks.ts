import type { ElementHandle, Page } from "@playwright/test";
import axe from "axe-core";

const WCAG_AA = ["wcag2a", "wcag2aa", "wcag21a", "wcag21aa", "wcag22aa"];

/** What the accessibility checker finds wrong by the rules of WCAG AA. */
export async function seriousFindings(page: Page, within = "html"): Promise<string[]> {
  // The checker stays in the page: to bring it takes longer than to ask it.
  if (!(await page.evaluate(() => "axe" in window))) await page.evaluate(axe.source);
  return page.evaluate(
    async ([part, rules]) => {
      // What still moves in, or shows through, has other colours.
      const passing = document.getAnimations().filter(({ effect }) => effect?.getTiming().iterations !== Number.POSITIVE_INFINITY);
      await Promise.allSettled(passing.map(({ finished }) => finished));
      const { axe: checker } = window as unknown as { axe: typeof axe };
      const { violations } = await checker.run(part, { runOnly: rules, rules: { "heading-order": { enabled: true } }, resultTypes: ["violations"] });
      return violations.flatMap(({ id, nodes }) => nodes.map((node) => `${id}: ${node.html}`));
    },
    [within, WCAG_AA] as const,
  );
}

/** Shows the page's texts at twice their size, as the user's setting would. */
export async function enlargeText(page: Page): Promise<ElementHandle> {
  return page.addStyleTag({ content: "html { -webkit-text-size-adjust: 200% !important }" });
}

/** Texts that reach beyond the screen or are clipped by what holds them; rows that scroll sideways may do so. */
export async function cutOffTexts(page: Page): Promise<string[]> {
  // Some texts get their room only once they were measured, which takes its time on a busy machine.
  for (let look = 0; look < 20; look += 1) {
    if ((await findCutOffTexts(page)).length === 0) return [];
    await page.waitForTimeout(250);
  }
  return findCutOffTexts(page);
}

function findCutOffTexts(page: Page): Promise<string[]> {
  return page.evaluate(() => {
    const scrolls = (overflow: string) => overflow === "auto" || overflow === "scroll";
    const isCutOff = (text: DOMRect, parent: Element | null) => {
      // What scrolls in one direction may still be clipped in the other.
      let reachedAcross = false;
      let reachedDown = false;
      for (let holder = parent; holder; holder = holder.parentElement) {
        const { overflowX, overflowY, clipPath } = getComputedStyle(holder);
        // Only screen readers hear what is clipped away on purpose.
        if (clipPath === "inset(50%)") return false;
        const box = holder.getBoundingClientRect();
        reachedAcross ||= scrolls(overflowX);
        reachedDown ||= scrolls(overflowY);
        if (!reachedAcross && overflowX !== "visible" && (text.right > box.right + 1 || text.left < box.left - 1)) return true;
        if (!reachedDown && overflowY !== "visible" && text.bottom > box.bottom + 1) return true;
      }
      return !reachedAcross && text.right > window.innerWidth;
    };
    const cutOff: string[] = [];
    const texts = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT);
    for (let node = texts.nextNode(); node; node = texts.nextNode()) {
      if (!node.parentElement?.checkVisibility({ visibilityProperty: true })) continue;
      const range = document.createRange();
      range.selectNodeContents(node);
      if (!isCutOff(range.getBoundingClientRect(), node.parentElement)) continue;
      // The space at the end of a line may reach further than its words.
      const text = node.textContent ?? "";
      const words = [...text.matchAll(/\S+/g)].map(({ index, 0: word }) => {
        range.setStart(node, index);
        range.setEnd(node, index + word.length);
        return range.getBoundingClientRect();
      });
      if (words.some((word) => isCutOff(word, node.parentElement))) cutOff.push(text);
    }
    return cutOff;
  });
}

/** Controls that stand beyond the screen's edge, where nothing scrolls sideways. */
export function controlsOffScreen(page: Page): Promise<string[]> {
  return page
    .locator(':is(button, a, [role="button"], [role="tab"], [role="radio"], [role="checkbox"], [role="link"], input, textarea):visible')
    .evaluateAll((controls) => {
      const scrollsSideways = (element: Element): boolean =>
        /auto|scroll/.test(getComputedStyle(element).overflowX) || (element.parentElement !== null && scrollsSideways(element.parentElement));
      return controls
        .filter((control) => {
          const { left, right } = control.getBoundingClientRect();
          return (left < -1 || right > innerWidth + 1) && !scrollsSideways(control);
        })
        .map((control) => control.getAttribute("aria-label") ?? control.textContent ?? "");
    });
}

/** Controls below 44 points in height or width. */
export function smallControls(page: Page): Promise<string[]> {
  return page.locator(':is([role="button"], [role="tab"], [role="radio"], [role="checkbox"], [role="link"], input, textarea):visible').evaluateAll((controls) =>
    controls
      // A list may have changed since they were looked up.
      .filter(({ isConnected }) => isConnected)
      .map((control) => ({ name: control.getAttribute("aria-label") ?? control.textContent, ...control.getBoundingClientRect().toJSON() }))
      .filter(({ width, height }) => width < 44 || height < 44)
      .map(({ name, width, height }) => `${name}: ${width} × ${height}`),
  );
}

/** Controls whose touch area reaches into the one above: a tap on the upper one could press the lower one. */
export function overlappingControls(page: Page): Promise<string[]> {
  return page.locator('[role="main"] [role="button"]:visible').evaluateAll((controls) => {
    const areas = controls.map((control) => ({ control, name: control.getAttribute("aria-label"), box: control.getBoundingClientRect() }));
    return areas.flatMap((upper, place) =>
      areas
        .slice(place + 1)
        .filter(({ control, box }) => {
          const isBeside = box.left >= upper.box.right || box.right <= upper.box.left;
          return !isBeside && !upper.control.contains(control) && box.top >= upper.box.top && upper.box.bottom - box.top > 1;
        })
        .map(({ name }) => `${upper.name} × ${name}`),
    );
  });
}
