/** Properties of an input for a secret that is only ever written: the phone neither fills it in nor offers to keep it. */
export const HIDDEN_ENTRY = { secureTextEntry: true, autoComplete: "off", textContentType: "none", importantForAutofill: "no" } as const;
