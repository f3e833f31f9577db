/** Gaps and paddings, in layout units. */
export const spacingTokens = { xs: 4, sm: 8, md: 12, lg: 16, xl: 24, xxl: 32 } as const;

/** Corner radii. */
export const radiusTokens = { sm: 8, md: 12, lg: 16 } as const;

/** The dimming behind sheets, the same in both schemes. */
export const SCRIM = "rgba(8, 12, 20, 0.45)";
