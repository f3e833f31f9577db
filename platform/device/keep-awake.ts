import { activateKeepAwakeAsync, deactivateKeepAwake } from "expo-keep-awake";

/** Keeps the screen on until the same tag is released. */
export function keepAwake(tag: string): Promise<void> {
  return activateKeepAwakeAsync(tag);
}

export function releaseAwake(tag: string): Promise<void> {
  return deactivateKeepAwake(tag);
}
