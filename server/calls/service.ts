import type { Clock } from "@/server/store/clock";
import type { Store } from "@/server/store/store";
import type { CallLog } from "./call-log";
import type { Faults } from "./faults";
import type { SentCodes } from "./sent-codes";

/** What all parts of one running server share. */
export type Service = {
  store: Store;
  clock: Clock;
  codes: SentCodes;
  /** Only where the trial controls can read it. */
  calls: CallLog | null;
  faults: Faults;
  /** Google's identifiers of this application; sign-in with Google is offered when there is one. */
  googleClientIds: readonly string[];
};
