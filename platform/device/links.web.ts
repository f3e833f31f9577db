/** A page cannot ask which applications are there, and a link without one opens nothing; only web addresses are sure. */
export async function canOpenLink(url: string): Promise<boolean> {
  return /^https?:/i.test(url);
}

/** Opens in a tab of its own, which cannot reach back into this one. */
export async function openLink(url: string): Promise<void> {
  const link = document.createElement("a");
  link.href = url;
  link.target = "_blank";
  link.rel = "noopener noreferrer";
  link.click();
}

export const canOpenAppSettings = false;

/** Permissions of a page are given in the browser's own surroundings, which no page can open. */
export async function openAppSettings(): Promise<void> {}
