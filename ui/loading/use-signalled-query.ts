import { useEffect, useRef } from "react";
import { type OnlineQueryState, useOnlineQuery } from "./online-query";

/** A live read that runs again, with its rows and any open sheet still on screen, whenever `signal` is another number. */
export function useSignalledQuery<Data>(signal: number, load: () => Promise<Data> | Data, keys: readonly unknown[]): OnlineQueryState<Data> {
  const query = useOnlineQuery(load, keys);
  const { reload } = query;
  const heard = useRef(signal);
  useEffect(() => {
    if (heard.current === signal) return;
    heard.current = signal;
    reload();
  }, [signal, reload]);
  return query;
}
