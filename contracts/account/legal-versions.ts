/**
 * Holds the terms and privacy versions as separate strings, which can change independently.
 */
export const TERMS_VERSION = "1.0";
export const PRIVACY_VERSION = "1.0";
