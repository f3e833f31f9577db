import { noteDoubt, whenSafe } from "./browser-full-disk";
import { settled } from "./browser-store";

/** The connection that a request opens, unless the request gives it up itself. */
export async function connect(request: IDBOpenDBRequest): Promise<IDBDatabase> {
  const connection = await settled(request).catch((failure) => {
    if (failure.name !== "AbortError") noteDoubt();
    throw failure;
  });
  connection.onclose = noteDoubt;
  return connection;
}

/** False once the browser has closed a connection, which it does when it clears the site's storage and when its disk is full. */
export function isOpen(connection: IDBDatabase): boolean {
  try {
    connection.transaction(connection.objectStoreNames[0]!);
    return true;
  } catch {
    // The connection itself tells it a little later.
    noteDoubt();
    return false;
  }
}

/** Starts something for everybody when it is first needed, and anew once it is no longer good or could not be started. */
export function keptWhileGood<Kept>(start: () => Promise<Kept>, isGood: (kept: Kept) => boolean): () => Promise<Kept> {
  let last: Promise<Kept> | undefined;
  return async () => {
    const known = last;
    if (known && !(await known.then(isGood, () => false)) && last === known) last = undefined;
    last ??= whenSafe().then(start);
    return last;
  };
}
