/** Phones take screens that others cover out of sight by themselves. */
export function hideCoveredScreens(): void {}
