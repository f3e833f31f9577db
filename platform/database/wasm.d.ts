/** A bundled binary is imported as its address. */
declare module "*.wasm" {
  const address: string;
  export default address;
}

/** What the package's own types leave out. */
declare module "@journeyapps/wa-sqlite/src/examples/IDBBatchAtomicVFS.js" {
  export class IDBContext {
    static create(folder: string): Promise<IDBContext>;
    reset(): void;
  }
}
