/** Browsers ignore "off" for passwords and would put in, or offer to keep, one of this site. */
export const HIDDEN_ENTRY = { secureTextEntry: true, autoComplete: "new-password" } as const;
