/** Scroll bars, form parts and dialogs of the browser follow the scheme that the application shows. */
export function showColorScheme(scheme: "light" | "dark", _followsPhone?: boolean): void {
  document.documentElement.style.colorScheme = scheme;
}
