import type { Clock } from "./clock";
import type { Store } from "./records/store";
import type { SentCodes } from "./sign-in/sent-codes";
import type { CallLog } from "./trial/call-log";
import type { Faults } from "./trial/faults";

/** What all parts of one running server share. */
export type Service = {
  store: Store;
  clock: Clock;
  codes: SentCodes;
  calls: CallLog;
  faults: Faults;
  /** Google's identifiers of this application; sign-in with Google is offered when there is one. */
  googleClientIds: readonly string[];
};
