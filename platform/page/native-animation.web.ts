/** A browser draws each step from the script thread. */
export const hasNativeAnimation = false;
