/*
 * Prepares a phone program that has signed in as the owner, opened the first gym and run one sync
 * cycle, so that a benchmark can start from a filled local store. The server is reset first, since
 * the ids of the scope are read from its fresh records.
 */
import type { Scope } from "@/data/local/scope-store";
import type { PullStore } from "@/data/local/staff-db";
import type { GymServer } from "../e2e/phones/gym-server";
import { Phone, type PhoneProgram } from "../e2e/phones/phone";

const EMAIL = "owner@tovrek.test";

/** A phone of the owner with the whole sample gym on it. */
export type PhoneAtDesk = {
  phone: Phone;
  app: PhoneProgram;
  scope: Scope;
  read: <Result>(work: (store: PullStore) => Promise<Result>) => Promise<Result>;
};

export async function openPhone(server: GymServer, members: number): Promise<PhoneAtDesk> {
  await server.reset(members);
  const [gym] = await server.records<{ id: string }>("gyms");
  const accounts = await server.records<{ id: string; email: string }>("accounts");
  const scope = { accountId: accounts.find(({ email }) => email === EMAIL)!.id, businessId: gym!.id };
  const phone = new Phone(server, await server.signIn(EMAIL));
  const app = phone.start();
  await app.openGym(scope);
  await app.syncCycle(scope);
  return {
    phone,
    app,
    scope,
    async read(work) {
      let failure: unknown;
      const result = await app.withScopeReader(scope.accountId, scope.businessId, async (store) => ({
        value: await work(store).catch((error) => (failure = error)),
      }));
      if (failure || !result) throw failure ?? new Error("The phone has no copy of the gym.");
      return result.value;
    },
  };
}
