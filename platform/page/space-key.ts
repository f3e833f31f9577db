/** Properties that let the space bar press a focused radio item or checkbox. Phones do so by themselves. */
export function pressOnSpace(_onPress: (() => void) | undefined): object {
  return {};
}
