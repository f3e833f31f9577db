import { request as httpRequest } from "node:http";
import { createRequire } from "node:module";
import { join } from "node:path";
import { buildSync } from "esbuild";
import { deleteDriverDb, listDriverDbFiles, memoryFiles, openDriverDb } from "@/platform/database/database.node";
import { runTransaction } from "@/platform/database/database-transaction";
import type { DriverDb } from "@/platform/database/database-types";
import { PROJECT_ROOT } from "../../scripts/project-root";
import type { GymServer } from "./gym-server";
import { noted } from "./open-waits";

export type PhoneProgram = typeof import("./phone-program");

/** The platform modules that a phone supplies; all others run as they are. */
const SUPPLIED = [
  "network/auth-client",
  "device/build-settings",
  "device/application-state",
  "database/database",
  "network/http",
  "network/network-state",
  "storage/secure-storage",
  "storage/other-tabs",
  "page/confirm-dialog",
  "page/announce",
];

/** Packages that only draw: no screen is drawn here, but the modules of forms make their styles when they load. */
const DRAWING = ["react-native", "react-native-safe-area-context", "react-native-svg", "@expo/vector-icons/Ionicons"];

/** A wait of the application's seconds takes this much less here. */
const HURRY = 20_000;

/** One life of the application. */
type Run = { alive: boolean; databases: Set<DriverDb>; killed: Promise<void>; tellKilled: () => void };

function newRun(): Run {
  const { promise, resolve } = Promise.withResolvers<void>();
  return { alive: true, databases: new Set(), killed: promise, tellKilled: resolve };
}

/** What one statement to come meets: a failure with these fields, or the end of the application. */
type DatabaseFault = { pattern: RegExp; meets: object | "kill" /** So many matching statements pass before. */; after?: number };

let phones = 0;

/**
 * A phone with its storage, its clock and its network. The application on it is the real one below its screens. `kill` ends it
 * wherever it stands: from then on nothing that it waits for ever comes, and a transaction that it had open is lost.
 */
export class Phone {
  /** What the phone says of its connection. */
  connected = true;
  /** Whether requests pass, whatever the phone says. */
  reachable = true;
  clockOffsetMs = 0;
  /** After so long without an answer the phone gives up a request; the server still has it. */
  requestTimeoutMs: number | null = null;
  databaseFault: DatabaseFault | null = null;
  /** How many requests were answered with a 429. */
  turnedAway = 0;

  /** How many requests wait for their answer. */
  private underWay = 0;
  private readonly prefix: string;
  private readonly storage = new Map<string, string>();
  /** What each start hears from the others, as the tabs of a browser do. */
  private readonly tabs = new Set<(news: unknown) => void>();
  private run: Run = newRun();

  constructor(
    private readonly server: GymServer,
    readonly cookie: string,
  ) {
    phones += 1;
    this.prefix = `phone${phones}-`;
  }

  now(): number {
    return this.server.now() + this.clockOffsetMs;
  }

  /** Starts the application afresh on what the phone has stored. */
  start(): PhoneProgram {
    const run = newRun();
    this.run = run;
    const supplied = this.supplyPlatform(run);
    const module = { exports: {} as PhoneProgram };
    const requireInPhone = Object.assign((name: string) => supplied[name] ?? requireFromProject(name), { resolve: requireFromProject.resolve });
    // No wait ends while the server is at work: it would take no time on this clock.
    const hurriedTimeout = (work: () => void, ms = 0) => {
      const timer = setTimeout(() => {
        if (this.underWay > 0) (timer as unknown as NodeJS.Timeout).refresh();
        else if (run.alive) work();
      }, ms / HURRY);
      return timer;
    };
    loadProgram()(
      module,
      module.exports,
      requireInPhone,
      clockOf(() => this.now()),
      hurriedTimeout,
    );
    return module.exports;
  }

  /** Completes when the application that runs now is killed. */
  whenKilled(): Promise<void> {
    return this.run.killed;
  }

  kill(): void {
    const { run, prefix } = this;
    run.alive = false;
    run.tellKilled();
    // The next start finds the bytes as they stand now, also of a transaction cut in the middle; the old connections keep the old ones.
    for (const [path, file] of memoryFiles) {
      if (path.startsWith(`/${prefix}`)) memoryFiles.set(path, { ...file, data: file.data.slice(0) });
    }
    for (const database of run.databases) void database.close().catch(() => undefined);
  }

  /** Ends the phone for good. */
  async discard(): Promise<void> {
    this.run.alive = false;
    for (const database of this.run.databases) await database.close().catch(() => undefined);
    for (const path of [...memoryFiles.keys()]) if (path.startsWith(`/${this.prefix}`)) memoryFiles.delete(path);
  }

  private supplyPlatform(run: Run): Record<string, object> {
    const { prefix, storage, tabs } = this;
    /** Work of the application, of which nothing begins any more and no answer arrives once it is killed. */
    const whileAlive = async <Result>(work: () => Promise<Result>, what = "storage"): Promise<Result> => {
      if (!run.alive) return NEVER;
      try {
        const result = await noted(prefix + what, work);
        return run.alive ? result : NEVER;
      } catch (failure) {
        if (run.alive) throw failure;
        return NEVER;
      }
    };

    const openDatabase = async (fileName: string): Promise<DriverDb> => {
      const database = await openDriverDb(prefix + fileName);
      run.databases.add(database);
      const statement = <Result>(sql: string, work: () => Promise<Result>) =>
        whileAlive(async () => {
          this.meetDatabaseFault(sql);
          return work();
        }, sql);
      const exec: DriverDb["exec"] = (sql, params) => statement(sql, () => database.exec(sql, params));
      return {
        exec,
        queryFirst: (sql, params) => statement(sql, () => database.queryFirst(sql, params)),
        queryAll: (sql, params) => statement(sql, () => database.queryAll(sql, params)),
        transaction: (work) => runTransaction(exec, work),
        close: () =>
          whileAlive(async () => {
            run.databases.delete(database);
            await database.close();
          }),
      };
    };

    return {
      "phone:drawing": drawing,
      "phone:confirm-dialog": { confirmDialog: async () => true },
      "phone:announce": { announce: () => undefined },
      "phone:build-settings": { buildSettings: { apiUrl: this.server.origin }, applicationConfig: { scheme: "tovrek", version: "1" } },
      "phone:auth-client": { createAuthClient: () => ({ getCookie: async () => this.cookie }) },
      "phone:network-state": {
        readNetworkState: () => whileAlive(async () => ({ connected: this.connected, internetReachable: null })),
        subscribeNetworkState: () => () => undefined,
      },
      // Each step is the test's own: nothing is sent now and then.
      "phone:application-state": { isInForeground: () => false, subscribeForeground: () => () => undefined },
      "phone:secure-storage": {
        secureStorage: {
          getItem: (key: string) => whileAlive(async () => storage.get(key) ?? null),
          setItem: (key: string, value: string) => whileAlive(async () => void storage.set(key, value)),
          deleteItem: (key: string) => whileAlive(async () => void storage.delete(key)),
        },
      },
      "phone:other-tabs": {
        shareWithTabs: (_name: string, hear: (news: unknown) => void) => {
          tabs.add(hear);
          return (news: unknown) => {
            for (const hears of tabs) if (hears !== hear) hears(news);
          };
        },
      },
      "phone:http": {
        sendHttp: (request: Request | URL | string, init?: RequestInit) =>
          whileAlive(() => this.send(request, init), `${request instanceof Request ? request.url : request}`),
      },
      "phone:database": {
        openDriverDb: (fileName: string) => whileAlive(() => openDatabase(fileName)),
        deleteDriverDb: (fileName: string) => whileAlive(() => deleteDriverDb(prefix + fileName)),
        listDriverDbFiles: () =>
          whileAlive(async () => (await listDriverDbFiles()).filter((name) => name.startsWith(prefix)).map((name) => name.slice(prefix.length))),
      },
    };
  }

  private async send(request: Request | URL | string, init?: RequestInit): Promise<Response> {
    if (!this.connected || !this.reachable) throw Object.assign(new TypeError("Network request failed"), { code: "ENOTFOUND" });
    this.underWay += 1;
    const response = await sendOnce(new Request(request, init), this.requestTimeoutMs).finally(() => {
      this.underWay -= 1;
    });
    if (response.status === 429) this.turnedAway += 1;
    return response;
  }

  private meetDatabaseFault(sql: string): void {
    const fault = this.databaseFault;
    if (!fault?.pattern.test(sql)) return;
    if (fault.after) {
      fault.after -= 1;
      return;
    }
    this.databaseFault = null;
    if (fault.meets === "kill") this.kill();
    throw Object.assign(new Error("disk I/O error"), fault.meets);
  }
}

/** Node's own `fetch` may end the process when an answer is cut in the middle. */
async function sendOnce(request: Request, timeoutMs: number | null): Promise<Response> {
  const body = Buffer.from(await request.arrayBuffer());
  return new Promise((resolve, reject) => {
    const sent = httpRequest(request.url, { method: request.method, headers: Object.fromEntries(request.headers), agent: false }, (answer) => {
      const parts: Buffer[] = [];
      answer.on("data", (part) => parts.push(part));
      answer.on("error", reject);
      answer.on("end", () => resolve(new Response(Buffer.concat(parts), { status: answer.statusCode, headers: answer.headers as Record<string, string> })));
    });
    sent.on("error", reject);
    if (timeoutMs !== null) setTimeout(() => sent.destroy(new Error("The request timed out")), timeoutMs);
    sent.end(body);
  });
}

const drawing = { StyleSheet: { create: (styles: object) => styles }, Platform: { OS: "web", select: () => undefined } };

const NEVER = new Promise<never>(() => undefined);
const requireFromProject = createRequire(join(PROJECT_ROOT, "package.json"));

function clockOf(now: () => number): DateConstructor {
  return new Proxy(Date, {
    construct: (target, args) => (args.length === 0 ? new target(now()) : new target(...(args as [number]))),
    get: (target, property) => (property === "now" ? now : Reflect.get(target, property)),
  });
}

type LoadProgram = (module: object, exports: object, require: object, date: DateConstructor, setTimeout: object) => void;

let program: LoadProgram | undefined;

/** The application in one text, so that each start has its modules for itself. */
function loadProgram(): LoadProgram {
  if (program) return program;
  const { outputFiles } = buildSync({
    entryPoints: [join(PROJECT_ROOT, "testing/phones/phone-program.ts")],
    bundle: true,
    write: false,
    format: "cjs",
    platform: "node",
    resolveExtensions: [".node.ts", ".web.ts", ".web.tsx", ".ts", ".tsx", ".mjs", ".js", ".json"],
    alias: {
      ...Object.fromEntries(SUPPLIED.map((name) => [`@/platform/${name}`, `phone:${name.split("/")[1]}`])),
      ...Object.fromEntries(DRAWING.map((name) => [name, "phone:drawing"])),
      // All that is used of it; the rest draws.
      "expo-router/react-navigation": "expo-router/build/react-navigation/core/NavigationContext",
    },
    define: { "process.env.NODE_ENV": '"production"' },
    jsx: "automatic",
    external: ["phone:*"],
    tsconfig: join(PROJECT_ROOT, "tsconfig.server.json"),
    logLevel: "error",
  });
  program = new Function("module", "exports", "require", "Date", "setTimeout", outputFiles[0]!.text) as LoadProgram;
  return program;
}
