import { noteChange } from "@/api/saves";
import { getStaffSessionEpoch } from "@/api/session-epoch";
import { readNow } from "@/data/saves/read-now";
import type { FinanceWrite } from "./attempt-core";
import { OvertakenError } from "./write-failure";

/** What is left of the record `id`: when the form was begun, by the newest records here, and as the server says. Undefined where nobody knows. */
export type Remainder = { id: string; begun: number | undefined; newest: number | undefined; read: () => Promise<number | undefined> };

/** Of what somebody was asked last whether it is the same money. */
let asked = "";

/** What the records here said before each part was saved: to whoever goes by that yet, it would pass for a colleague's. */
const beforeSaves = new Set<string>();

/** Colleagues record parts of it too, and the server takes any that is left: whoever was not first is asked once. */
export function lookFirst<Payload>(write: FinanceWrite<Payload>, remainder: Remainder, isAsked: boolean): FinanceWrite<Payload> {
  const { newest, begun = newest, read } = remainder;
  // For the next colleague on this phone, the part of this one is a colleague's.
  const id = `${getStaffSessionEpoch()} ${remainder.id}`;
  return async (requestKey, payload) => {
    const isKnown = begun === undefined || (isAsked && asked === id) || beforeSaves.has(`${id} ${begun}`);
    if (!isKnown && Number((await readNow(read)) ?? newest) < begun) {
      asked = id;
      noteChange();
      throw new OvertakenError();
    }
    const answer = await write(requestKey, payload);
    beforeSaves.add(`${id} ${newest}`);
    return answer;
  };
}
