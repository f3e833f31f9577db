import { createContext } from "react";
import type { MemberRecord } from "./member-record";

/** The record in which something is saved. */
type OpenRecordFacts = {
  memberName: string;
  /** Takes over what the answer of a save says of it: over a slow network the record is read again much later. */
  amend: (change: (record: MemberRecord) => MemberRecord) => void;
};

export const OpenRecord = createContext<OpenRecordFacts>({ memberName: "", amend: () => {} });
