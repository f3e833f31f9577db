import { readFileSync } from "node:fs";
import ModuleFactory from "@journeyapps/wa-sqlite/dist/mc-wa-sqlite.mjs";
import { MemoryVFS } from "@journeyapps/wa-sqlite/src/examples/MemoryVFS.js";
import { keepDatabaseFiles } from "./database-files";
import type { DriverDb } from "./database-types";
import { startWasmEngine } from "./wasm-database-engine";

type MemoryFile = { pathname: string; size: number; data: ArrayBuffer };

/** The files of this process, by "/" and their name: they live as long as it does. */
export const memoryFiles = new Map<string, MemoryFile>();

/** What a test changes about the databases that it opens. */
export const databaseTrial = { reportsCipher: true, beforeStatement: (_sql: string): void => undefined };

let engine: Promise<(fileName: string) => Promise<DriverDb>> | undefined;

async function startEngine() {
  const binaryPath = require.resolve("@journeyapps/wa-sqlite/dist/mc-wa-sqlite.wasm");
  const module = await ModuleFactory({ wasmBinary: readFileSync(binaryPath), locateFile: () => binaryPath });
  const files = new (MemoryVFS as unknown as new (name: string, module: unknown) => MemoryVFS)("memory", module);
  files.mapNameToFile = memoryFiles;
  return startWasmEngine(module, files, { waitsForStorage: false, trial: databaseTrial });
}

const databases = keepDatabaseFiles(
  async (fileName) => {
    engine ??= startEngine();
    return (await engine)(fileName);
  },
  {
    list: async () => [...memoryFiles.keys()].map((path) => path.slice(1)),
    remove: async (fileNames) => {
      for (const fileName of fileNames) memoryFiles.delete(`/${fileName}`);
    },
  },
);

/** As in `database.ts`, with the files kept in memory. */
export const { openDriverDb, deleteDriverDb, listDriverDbFiles, forgetOpenHandles } = databases;

export async function isOpenElsewhere(_fileName: string): Promise<boolean> {
  return false;
}
