import type { NetworkState } from "./network-state-type";

export type { NetworkState };

/** A browser knows whether it has a connection, not whether the internet is behind it. */
export async function readNetworkState(): Promise<NetworkState> {
  return { connected: navigator.onLine, internetReachable: null };
}

/** Calls the listener at every change; gives the function that ends it. */
export function subscribeNetworkState(listener: (state: NetworkState) => void): () => void {
  const online = () => listener({ connected: true, internetReachable: null });
  const offline = () => listener({ connected: false, internetReachable: null });
  addEventListener("online", online);
  addEventListener("offline", offline);
  return () => {
    removeEventListener("online", online);
    removeEventListener("offline", offline);
  };
}
