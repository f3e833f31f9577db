/** Adds rules to the page, once for each name. */
export function addPageStyle(name: string, rules: string): void {
  const id = `tovrek-${name}-style`;
  if (document.getElementById(id)) return;
  const style = document.createElement("style");
  style.id = id;
  style.textContent = rules;
  document.head.append(style);
}
