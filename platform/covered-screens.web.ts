let hidden = false;

/** The router only makes covered screens inert. Hidden, they also cost no painting, and no search of the page finds their texts. */
export function hideCoveredScreens(): void {
  if (hidden) return;
  hidden = true;
  const rule = document.createElement("style");
  rule.textContent = "[inert] { visibility: hidden; }";
  document.head.append(rule);
}
