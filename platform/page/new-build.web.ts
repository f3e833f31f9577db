const ENTRY = /src="([^"]+\/index-[^"]+)" defer/;

/** The file with which the running build begins. Every build has another one. */
export function runningBuild(): string | null {
  return document.querySelector('script[defer][src*="/index-"]')?.getAttribute("src") ?? null;
}

/** The same of a page that the server has given; null for one that is not this application's. */
export function buildOf(page: string): string | null {
  return ENTRY.exec(page)?.[1] ?? null;
}

const PATIENCE_MS = 10_000;

/** The build that the server has now; null without an answer of its own. */
export async function askForBuild(): Promise<string | null> {
  const page = await fetch("/", { cache: "no-store", signal: AbortSignal.timeout(PATIENCE_MS) }).catch(() => null);
  return page && buildOf(await page.text().catch(() => ""));
}
