/** A page counts as in front while it can be seen. */
export function isInForeground(): boolean {
  return document.visibilityState === "visible";
}

/** Calls the listener each time the page comes to the front or leaves it; gives the function that ends it. */
export function subscribeForeground(listener: (inForeground: boolean) => void): () => void {
  const tell = () => listener(isInForeground());
  document.addEventListener("visibilitychange", tell);
  return () => document.removeEventListener("visibilitychange", tell);
}
