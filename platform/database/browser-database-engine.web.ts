import ModuleFactory from "@journeyapps/wa-sqlite/dist/mc-wa-sqlite-async.mjs";
import { IDBBatchAtomicVFS, IDBContext } from "@journeyapps/wa-sqlite/src/examples/IDBBatchAtomicVFS.js";
import { SQLITE_IOERR_LOCK, SQLITE_LOCK_NONE, SQLITE_LOCK_SHARED, SQLITE_OK } from "@journeyapps/wa-sqlite/src/VFS.js";
import { connect, isOpen } from "@/platform/storage/browser-connection";
import type { DriverDb } from "./database-types";
import { startModule } from "./engine-binary";
import { ReadAhead } from "./read-ahead";
import { startWasmEngine } from "./wasm-database-engine";

/**
 * A transaction of another tab can hold the file. Waiting longer for it inside the engine would also hold up the
 * engine's other connections, one of which may be the holder; the engine asks again instead.
 */
const LOCK_TIMEOUT_MS = 50;

type FileSystem = SQLiteVFS & {
  name: string;
  isReady: () => Promise<void>;
  mapIdToFile: Map<number, { path: string; rollback: unknown; needsMetadataSync: boolean; changedPages: Set<number> }>;
  jLock(file: number, lock: number): Promise<number>;
  jUnlock(file: number, lock: number): Promise<number>;
  jRead(file: number, into: Uint8Array, offset: number): Promise<number>;
  jWrite(file: number, data: Uint8Array, offset: number): number;
};

/** The package describes an older constructor. */
const StoredFiles = IDBBatchAtomicVFS as unknown as new (folder: string, module: unknown, options: { lockTimeout: number }) => FileSystem;

/** The package keeps it to itself. */
let lastWay: IDBContext | undefined;
const { create } = IDBContext;
IDBContext.create = async (folder) => {
  lastWay = await create.call(IDBContext, folder);
  return lastWay;
};

/**
 * Between lock and unlock a file is this connection's alone, so what was read ahead holds until it writes.
 * No method may reject: the engine would wait for ever, and every save with it.
 */
class BrowserFiles extends StoredFiles {
  folder: IDBDatabase | undefined;
  /** The package's own way to the browser's storage. After a failed write it is closed to every later one until it is reset. */
  way: IDBContext | undefined;
  private readonly ahead = new Map<number, ReadAhead>();

  override async jLock(file: number, lock: number): Promise<number> {
    const code = await super.jLock(file, lock).catch(() => this.jUnlock(file, SQLITE_LOCK_NONE).then(() => SQLITE_IOERR_LOCK));
    if (code === SQLITE_OK && lock === SQLITE_LOCK_SHARED && this.folder) this.ahead.set(file, new ReadAhead(this.folder, this.mapIdToFile.get(file)!.path));
    return code;
  }

  override async jUnlock(file: number, lock: number): Promise<number> {
    this.ahead.delete(file);
    return super.jUnlock(file, lock).catch(() => {
      // Only now: until here the engine tries to undo its transaction, from pages that may be lost too. The next lock drops
      // what was stored of it, and reads how the file stands.
      this.way?.reset();
      const state = this.mapIdToFile.get(file)!;
      Object.assign(state, { rollback: null, needsMetadataSync: false });
      state.changedPages.clear();
      return super.jUnlock(file, lock);
    });
  }

  override async jRead(file: number, into: Uint8Array, offset: number): Promise<number> {
    const page = await this.ahead
      .get(file)
      ?.page(offset, into.byteLength)
      .catch(() => undefined);
    if (page?.byteLength !== into.byteLength) return super.jRead(file, into, offset);
    into.set(page);
    return SQLITE_OK;
  }

  override jWrite(file: number, data: Uint8Array, offset: number): number {
    this.ahead.delete(file);
    return super.jWrite(file, data, offset);
  }
}

export type BrowserEngine = { openFile: (fileName: string) => Promise<DriverDb>; isOpen: () => boolean };

export async function startBrowserEngine(folderName: string): Promise<BrowserEngine> {
  const module = await startModule(ModuleFactory);
  const files = new BrowserFiles(folderName, module, { lockTimeout: LOCK_TIMEOUT_MS });
  await files.isReady();
  files.way = lastWay;
  const folder = await connect(indexedDB.open(folderName));
  files.folder = folder;
  return { openFile: startWasmEngine(module, files, { waitsForStorage: true }), isOpen: () => isOpen(folder) };
}
