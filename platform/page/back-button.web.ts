/** The browser's back button is a navigation, which the router reports. */
export function onBackButton(_press: () => void): () => void {
  return () => undefined;
}
