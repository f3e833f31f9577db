import AxeBuilder from "@axe-core/playwright";
import type { Page } from "@playwright/test";

/** What the accessibility checker finds wrong by the rules of WCAG AA. */
export async function seriousFindings(page: Page, within?: string): Promise<string[]> {
  // A sheet becomes a dialog a moment after it was drawn.
  await page.waitForFunction(() => {
    const sheets = [...document.querySelectorAll("[aria-modal]")];
    return sheets.length === 0 || sheets.some((sheet) => sheet.getAttribute("role") === "dialog");
  });
  const checker = new AxeBuilder({ page }).withTags(["wcag2a", "wcag2aa", "wcag21a", "wcag21aa", "wcag22aa"]);
  const { violations } = await (within ? checker.include(within) : checker).analyze();
  return violations.flatMap(({ id, nodes }) => nodes.map((node) => `${id}: ${node.html}`));
}

/** Shows the page's texts at twice their size, as the user's setting would. */
export async function enlargeText(page: Page): Promise<void> {
  await page.addStyleTag({ content: "html { -webkit-text-size-adjust: 200% !important }" });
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
      if (isCutOff(range.getBoundingClientRect(), node.parentElement)) cutOff.push(node.textContent ?? "");
    }
    return cutOff;
  });
}

/** Controls below 44 points in height or width. */
export function smallControls(page: Page): Promise<string[]> {
  return page.locator(':is([role="button"], [role="tab"], [role="radio"], [role="checkbox"], [role="link"], input, textarea):visible').evaluateAll((controls) =>
    controls
      .map((control) => ({ name: control.getAttribute("aria-label") ?? control.textContent, ...control.getBoundingClientRect().toJSON() }))
      .filter(({ width, height }) => width < 44 || height < 44)
      .map(({ name, width, height }) => `${name}: ${width} × ${height}`),
  );
}
