import { settled } from "@/platform/storage/browser-store";

/** As the file system below the engine stores a page: the newest version first, the offset turned round. */
type StoredPage = { offset: number; data: Uint8Array };

const MOST_PAGES = 64;

/**
 * Notices when a statement goes through a file from front to back, and then fetches many of the next pages in one request;
 * page by page the first search of a large gym takes seconds. Good for as long as nobody writes to the file.
 */
export class ReadAhead {
  private readonly pages = new Map<number, Uint8Array>();
  /** Doubles with each read that goes on a little behind the one before. */
  private count = 1;
  private end = 0;

  constructor(
    private readonly folder: IDBDatabase,
    private readonly path: string,
  ) {}

  /** Undefined when the page is better read by itself. */
  async page(offset: number, size: number): Promise<Uint8Array | undefined> {
    if (!this.pages.has(offset)) {
      const goesOn = offset >= this.end && offset < this.end + MOST_PAGES * size;
      this.count = goesOn ? Math.min(MOST_PAGES, this.count * 2) : 1;
      this.end = offset + this.count * size;
      this.pages.clear();
      if (this.count > 1) await this.fetch(offset);
    }
    return this.pages.get(offset);
  }

  private async fetch(offset: number): Promise<void> {
    const stretch = IDBKeyRange.bound([this.path, 1 - this.end], [this.path, -offset, Number.POSITIVE_INFINITY]);
    const stored: StoredPage[] = await settled(this.folder.transaction("blocks").objectStore("blocks").getAll(stretch));
    for (const { offset: turned, data } of stored) if (!this.pages.has(-turned)) this.pages.set(-turned, data);
  }
}
