import { expect, type Trial } from "./journey";

type SentCall = { path: string; requestKey: string | null; status: number | null };

/** What the server was asked since the journey began, in order; of one procedure, where it is named. */
export async function sentCalls(trial: Trial, procedure?: string): Promise<SentCall[]> {
  const calls = await trial.get<SentCall[]>("calls");
  return procedure ? calls.filter(({ path }) => path === procedure) : calls;
}

/** The same, once nobody has asked for anything for a while. */
export async function settledCalls(trial: Trial): Promise<SentCall[]> {
  let calls = await sentCalls(trial);
  const isQuiet = async () => {
    const before = calls.length;
    calls = await sentCalls(trial);
    return calls.length === before && calls.every(({ status }) => status !== null);
  };
  await expect.poll(isQuiet, { intervals: [700] }).toBe(true);
  return calls;
}

/** The keys under which a procedure was asked for, once every call of it has an answer; one that a fault kept from the server never has. */
export async function sentKeys(trial: Trial, procedure: string): Promise<(string | null)[]> {
  await expect.poll(async () => (await sentCalls(trial, procedure)).filter(({ status }) => status === null)).toEqual([]);
  return (await sentCalls(trial, procedure)).map(({ requestKey }) => requestKey);
}
