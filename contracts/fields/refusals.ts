/** Why the service may refuse any call. A reason of one call alone stands where that call is declared. */
export const COMMON_REFUSALS = [
  "business selection required",
  "idempotency key already used for a different request",
  "no access to this gym",
  "request_key_reused",
  "you do not have the right to do this",
] as const;

export type CommonRefusal = (typeof COMMON_REFUSALS)[number];
