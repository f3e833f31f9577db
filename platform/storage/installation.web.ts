/** A browser forgets a page's storage as a whole. */
export function isNewInstallation(): boolean {
  return false;
}

export function rememberInstallation(): void {}
