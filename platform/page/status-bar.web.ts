/** A page has no status bar. */
export function StatusBar(_bar: { style: "light" | "dark" }): null {
  return null;
}
