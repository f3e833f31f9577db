import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import { CallLog } from "@/server/calls/call-log";
import { Faults } from "@/server/calls/faults";
import { SentCodes } from "@/server/calls/sent-codes";
import type { Service } from "@/server/calls/service";
import { liveOn } from "@/server/sample/live-on";
import { seedSample } from "@/server/sample/seed-sample";
import { Clock } from "@/server/store/clock";
import { Store } from "@/server/store/store";
import { isOwnTrial } from "@/server/trial/controls";
import { answerRequest } from "./answer-request";
import { readRequest, sendAnswer } from "./http-messages";
import { serveWebFiles } from "./web-files";

export type ServerOptions = {
  /** 0 takes any free port. */
  port: number;
  /** The database file, or ":memory:". */
  dataFile: string;
  /** Starts over with a new sample gym. */
  fresh?: boolean;
  /** Answers under /trial. */
  controls?: boolean;
  /** The folder of the application's browser build. */
  webRoot?: string;
  /** Nothing happens in the sample gym but what callers do, whatever the time. */
  still?: boolean;
  /** Members of the sample gym, when one is made. */
  members?: number;
  /** Google's identifiers of this application; without one, sign-in with Google is not offered. */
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
    calls: options.controls ? new CallLog() : null,
    faults: new Faults(),
    googleClientIds: options.googleClientIds ?? [],
  };
  if (options.fresh || service.store.isEmpty) {
    service.store.write(() => {
      service.store.clear();
      seedSample(service, options.members ?? 300);
    });
  } else if (!options.still) {
    liveOn(service);
  }

  let origin = "";
  const signIn = lazySignIn(service, () => origin);
  const webFile = options.webRoot ? serveWebFiles(options.webRoot) : null;
  // The cursor of a pull travels in the address, which may then be longer than all headers usually are.
  const server = createServer({ maxHeaderSize: 64 * 1024 }, async (incoming, outgoing) => {
    // A browser sends a request again by itself when a reused connection is cut, and a trial's lost answer would go unnoticed.
    if (options.controls) outgoing.shouldKeepAlive = false;
    try {
      if (!options.still) liveOn(service);
      const { generation } = service.store;
      const request = await readRequest(incoming);
      const mayTry = options.controls === true && isOwnTrial(incoming);
      const isRefused = request instanceof Response;
      await sendAnswer(
        outgoing,
        isRefused ? { response: request, sent: "whole" } : await answerRequest(request, { service, signIn, webFile, mayTry, generation }),
      );
    } catch (error) {
      console.error(`${incoming.method} ${incoming.url} failed`, error);
      if (!outgoing.headersSent) outgoing.writeHead(500);
      outgoing.end();
    }
  });
  await new Promise<void>((resolve, reject) => {
    server.once("error", reject);
    // Out of the network's reach. Whoever first tries ::1 for "localhost" finds nobody there and comes here next.
    server.listen(options.port, "127.0.0.1", () => resolve());
  });
  const { port } = server.address() as AddressInfo;
  origin = `http://localhost:${port}`;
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

/** Loaded at the first need: it takes longer than everything else together. */
function lazySignIn(service: Service, origin: () => string): (request: Request) => Promise<Response> {
  let answer: ((request: Request) => Promise<Response>) | undefined;
  return (request) => {
    const { createAuthService } = require("@/server/sign-in/auth-service") as typeof import("@/server/sign-in/auth-service");
    answer ??= createAuthService(service, origin());
    return answer(request);
  };
}
