/*
 * Gives the application a file system whose uris lead to real folders of this machine. Files and
 * directories share a base class that turns the uri into a path once, at construction, and their
 * operations then go to the disk by that path. No contents are held in memory, so what one object
 * writes another sees at once, and so does the next life that is given the same folder.
 */
import { copyFileSync, existsSync, mkdirSync, readdirSync, readFileSync, rmSync, statSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { fileURLToPath, pathToFileURL } from "node:url";

// biome-ignore lint/suspicious/noExplicitAny: the base class comes from Expo's own stand-in for its native one
type AnyClass = new () => any;

/** The phone's own folders below one folder of this machine. */
export function createFileModule(SharedObject: AnyClass, folder: string) {
  // Both folders are made before the application can ask for them. The closing slash lets a name
  // be appended directly: Documents below /tmp/a becomes a uri that ends in /tmp/a/Documents/.
  const [documents, cache] = ["Documents", "Library/Caches"].map((name) => {
    mkdirSync(join(folder, name), { recursive: true });
    return `${pathToFileURL(join(folder, name))}/`;
  });

  class FileSystemPath extends SharedObject {
    readonly path: string;
    constructor(readonly uri: string) {
      super();
      this.path = fileURLToPath(uri);
    }
    validatePath() {}
    get exists() {
      return existsSync(this.path);
    }
    delete() {
      if (!this.exists) throw new Error(`uri '${this.uri}' does not exist`);
      rmSync(this.path, { recursive: true });
    }
  }

  class FileSystemFile extends FileSystemPath {
    create({ overwrite = false } = {}) {
      if (this.exists && !overwrite) throw new Error("File already exists");
      writeFileSync(this.path, "");
    }
    async write(content: string | Uint8Array) {
      writeFileSync(this.path, content);
    }
    async copy(to: FileSystemFile) {
      copyFileSync(this.path, to.path);
    }
    async text() {
      return readFileSync(this.path, "utf8");
    }
    get size() {
      return this.exists ? statSync(this.path).size : 0;
    }
  }

  class FileSystemDirectory extends FileSystemPath {
    create({ intermediates = false, idempotent = false } = {}) {
      // Returning here keeps what the folder already holds and spares an idempotent caller the
      // error of mkdirSync.
      if (this.exists && idempotent) return;
      mkdirSync(this.path, { recursive: intermediates });
    }
    listAsRecords() {
      return readdirSync(this.path, { withFileTypes: true }).map((entry) => ({
        isDirectory: entry.isDirectory(),
        uri: String(pathToFileURL(join(this.path, entry.name))) + (entry.isDirectory() ? "/" : ""),
      }));
    }
  }

  // These classes can be extended or constructed, but offer no methods of their own.
  class NotTried extends SharedObject {}
  return {
    documentDirectory: documents,
    cacheDirectory: cache,
    bundleDirectory: "/bundle",
    FileSystemFile,
    FileSystemDirectory,
    FileSystemUploadTask: NotTried,
    FileSystemDownloadTask: NotTried,
    FileSystemWatcher: NotTried,
  };
}
