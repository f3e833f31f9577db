/** Whether animations can run beside the script thread. */
export const hasNativeAnimation = true;
