import { readNetworkState } from "@/platform/network/network-state";

/** False only when the device says that it has none. */
export function hasConnection(): Promise<boolean> {
  return readNetworkState().then(
    ({ connected }) => connected !== false,
    () => true,
  );
}
