/** Tells the platform's own parts which scheme the application shows. Phones draw theirs by the phone's setting. */
export function showColorScheme(_scheme: "light" | "dark"): void {}
