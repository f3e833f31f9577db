/** Why the service refuses calls about any call, whatever it asks for; the phone tells them apart by these very words. */
export type ServiceRefusal =
  | "business selection required"
  | "no access to this gym"
  | "no code was sent there"
  | "no family records online payments"
  | "no invitation waits for this address"
  | "only the gym's owner may do this"
  | "records of this kind are secret"
  | "the application's origin header is missing"
  | "the body is no JSON"
  | "they work in this gym already"
  | "this account never worked in the sample gym"
  | "this procedure is not offered"
  | "too many invitations were sent; try again later"
  | "unknown address"
  | "unknown control"
  | "unknown procedure"
  | "you do not have the right to do this"
  | "your role may not invite this role"
  | "idempotency key already used for a different request"
  | "request_key_reused"
  | `${string} not found`
  | `${string}: ${string}`;
