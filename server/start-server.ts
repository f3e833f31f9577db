import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import { answerRpc, RPC_PATH } from "./calls/rpc-endpoint";
import { Clock } from "./clock";
import { readRequest, sendResponse } from "./http-messages";
import { Store } from "./records/store";
import { seedSample } from "./seeds/seed-sample";
import type { Service } from "./service";
import { SentCodes } from "./sign-in/sent-codes";
import { CallLog } from "./trial/call-log";
import { Faults } from "./trial/faults";

export type ServerOptions = {
  /** 0 takes any free port. */
  port: number;
  /** The database file, or ":memory:". */
  dataFile: string;
  /** Starts over with a new sample gym. */
  fresh?: boolean;
  /** Answers under /trial for callers on this machine. */
  controls?: boolean;
  /** The folder of the application's browser build. */
  webRoot?: string;
  /** Members of the sample gym, when one is made. */
  members?: number;
  googleClientIds?: readonly string[];
  /** Where the sign-in codes are told. */
  announce?: (line: string) => void;
};

export type RunningServer = { origin: string; port: number; service: Service; close: () => Promise<void> };

export async function startServer(options: ServerOptions): Promise<RunningServer> {
  const service: Service = {
    store: new Store(options.dataFile),
    clock: new Clock(),
    codes: new SentCodes(options.announce ?? console.log),
    calls: new CallLog(),
    faults: new Faults(),
    googleClientIds: options.googleClientIds ?? [],
  };
  if (options.fresh || service.store.isEmpty) seedSample(service, options.members ?? 300);

  let signIn: ((request: Request) => Promise<Response>) | undefined;
  const answerSignIn = (request: Request) => {
    // Loaded at the first need: it takes longer than everything else together.
    const { createAuthService } = require("./sign-in/auth-service") as typeof import("./sign-in/auth-service");
    signIn ??= createAuthService(service, origin);
    return signIn(request);
  };

  const server = createServer(async (incoming, outgoing) => {
    const request = await readRequest(incoming);
    const { pathname } = new URL(request.url);
    await sendResponse(outgoing, await (pathname.startsWith("/api/v1/auth/") ? answerSignIn(request) : answer(request, service)));
  });
  await new Promise<void>((resolve, reject) => {
    server.once("error", reject);
    server.listen(options.port, () => resolve());
  });
  const { port } = server.address() as AddressInfo;
  const origin = `http://localhost:${port}`;
  return {
    origin,
    port,
    service,
    close: async () => {
      const closed = new Promise((resolve) => server.close(resolve));
      server.closeAllConnections();
      await closed;
      service.store.close();
    },
  };
}

async function answer(request: Request, service: Service): Promise<Response> {
  const { pathname } = new URL(request.url);
  if (pathname.startsWith(`${RPC_PATH}/`)) return answerRpc(request, service);
  return new Response("Not found", { status: 404 });
}
