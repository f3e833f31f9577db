export type NetworkState = {
  /** False only when the device says that it has no connection. */
  connected: boolean | null;
  internetReachable: boolean | null;
};
