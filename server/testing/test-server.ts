import { createORPCClient } from "@orpc/client";
import { RPCLink } from "@orpc/client/fetch";
import type { ContractRouterClient } from "@orpc/contract";
import type { Contract } from "@/contracts/contract";
import { contractMethod } from "@/contracts/contract-method";
import { accounts } from "@/server/records/accounts";
import { activeMemberships } from "@/server/records/team/staff-memberships";
import { openSession } from "@/server/sign-in/session-cookie";
import { type RunningServer, type ServerOptions, startServer } from "@/server/start-server";
import { Records } from "@/server/store/records";
import { expectDeclaredAnswer, expectDeclaredRefusal } from "./declared-answer";

export type Client = ContractRouterClient<Contract>;

export type SignedIn = {
  cookie: string;
  accountId: string;
  /** Calls without a gym. */
  base: Client;
  /** The only gym of the account, or its first one. */
  gymId: string;
  /** The account's assignment there, which many writes expect to be told. */
  assignmentId: string;
  /** Calls for that gym. */
  api: Client;
  forGym: (gymId: string) => Client;
};

export type TestServer = RunningServer & {
  /** Opens a session of one of the sample accounts, such as "reception@tovrek.test". */
  signIn: (email: string) => SignedIn;
  /** The records of a gym, for arranging what no call can make. Write inside `service.store.write`. */
  records: (gymId: string) => Records;
  /** Calls /trial and gives its answer. */
  trial: (path: string, body?: object) => Promise<unknown>;
};

/** A server with its own sample gym in memory. Every answer is checked against its declaration. Close it after the tests. */
export async function startTestServer(options: Partial<ServerOptions> = {}): Promise<TestServer> {
  const server = await startServer({ port: 0, dataFile: ":memory:", controls: true, still: true, members: 30, announce: () => {}, ...options });
  const { store, clock } = server.service;
  const records = (gymId: string) => new Records(store, gymId);
  return {
    ...server,
    records,
    signIn: (email) => {
      const [account] = store.collection(accounts, "").where({ email });
      if (!account) throw new Error(`There is no account ${email}.`);
      const cookie = openSession(store, account.id);
      const [membership] = activeMemberships(new Records(store, null), account.id, clock.now);
      const gymId = membership?.gym.id ?? "";
      const assignmentId = membership?.assignment.id ?? "";
      const forGym = (id: string) => connect(server.origin, { cookie, "x-tovrek-business-id": id });
      return { cookie, accountId: account.id, base: connect(server.origin, { cookie }), gymId, assignmentId, api: forGym(gymId), forGym };
    },
    trial: async (path, body) => {
      const response = await fetch(`${server.origin}/trial/${path}`, body && { method: "POST", body: JSON.stringify(body) });
      const answer = await response.json();
      if (!response.ok) throw new Error(`/trial/${path}: ${JSON.stringify(answer)}`);
      return answer;
    },
  };
}

/** A client that speaks to the server as the application does and checks what comes back. */
export function connect(origin: string, headers: Record<string, string>): Client {
  const link = new RPCLink({
    url: `${origin}/api/v1/rpc`,
    headers: { "expo-origin": "tovrek://", ...headers },
    method: (_options, path) => contractMethod(path),
    maxUrlLength: 14_000,
  });
  return createORPCClient({
    call: async (path, input, options) => {
      const answer = await link.call(path, input, options).catch((error: unknown) => {
        expectDeclaredRefusal(path, error);
        throw error;
      });
      expectDeclaredAnswer(path, answer);
      return answer;
    },
  });
}
