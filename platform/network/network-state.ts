/*
 * Passes on what the device says of its connection; the single reading and every change go through
 * `stateOf`, so both have the same shape.
 */
import * as Network from "expo-network";
import type { NetworkState } from "./network-state-type";

export type { NetworkState };

export async function readNetworkState(): Promise<NetworkState> {
  return stateOf(await Network.getNetworkStateAsync());
}

/** Calls the listener at every change; gives the function that ends it. */
export function subscribeNetworkState(listener: (state: NetworkState) => void): () => void {
  const subscription = Network.addNetworkStateListener((state) => listener(stateOf(state)));
  return () => subscription.remove();
}

function stateOf(state: Network.NetworkState): NetworkState {
  // What the device leaves out becomes null, and so never passes for false.
  return { connected: state.isConnected ?? null, internetReachable: state.isInternetReachable ?? null };
}
