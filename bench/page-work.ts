import type { Page } from "@playwright/test";

const TURNS = 7;

/** What the page's own tasks take of the processor, in milliseconds: waiting counts for nothing, nor does other work of the machine. */
export async function pageWork(page: Page, happen: () => Promise<unknown>): Promise<number> {
  const devtools = await page.context().newCDPSession(page);
  await devtools.send("Performance.enable", { timeDomain: "threadTicks" });
  const read = async () => (await devtools.send("Performance.getMetrics")).metrics.find(({ name }) => name === "TaskDuration")!.value * 1000;
  const before = await read();
  await happen();
  const work = (await read()) - before;
  await devtools.detach();
  return work;
}

/** The work for the heaviest of some steps, each at its best of some turns: what the page happens to do besides only ever adds to it. */
export async function heaviestStep(page: Page, steps: (() => Promise<unknown>)[]): Promise<number> {
  const works: number[][] = steps.map(() => []);
  for (let turn = 0; turn < TURNS; turn += 1) {
    for (const [index, step] of steps.entries()) works[index]!.push(await pageWork(page, step));
  }
  return Math.max(...works.map((turns) => Math.min(...turns)));
}
