import ModuleFactory from "@journeyapps/wa-sqlite/dist/mc-wa-sqlite-async.mjs";
import binaryAddress from "@journeyapps/wa-sqlite/dist/mc-wa-sqlite-async.wasm";
import { IDBBatchAtomicVFS } from "@journeyapps/wa-sqlite/src/examples/IDBBatchAtomicVFS.js";
import type { DriverDb } from "./database-types";
import { startWasmEngine } from "./wasm-database-engine";

/**
 * A transaction of another tab can hold the file. Waiting longer for it inside the engine would also hold up the
 * engine's other connections, one of which may be the holder; the engine asks again instead.
 */
const LOCK_TIMEOUT_MS = 50;

/** The package describes an older constructor. */
const BrowserFiles = IDBBatchAtomicVFS as unknown as new (
  folder: string,
  module: unknown,
  options: { lockTimeout: number },
) => SQLiteVFS & {
  name: string;
  isReady: () => Promise<void>;
};

export async function startBrowserEngine(folder: string): Promise<(fileName: string) => Promise<DriverDb>> {
  const module = await ModuleFactory({ locateFile: () => binaryAddress });
  const files = new BrowserFiles(folder, module, { lockTimeout: LOCK_TIMEOUT_MS });
  await files.isReady();
  return startWasmEngine(module, files, { waitsForStorage: true });
}
