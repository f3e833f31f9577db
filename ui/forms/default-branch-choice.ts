/** The current choice while it is on offer, else the only branch, else none (the empty text). */
export function defaultBranchChoice(branches: readonly { id: string }[], current = ""): string {
  if (branches.some(({ id }) => id === current)) return current;
  return branches.length === 1 ? branches[0]!.id : "";
}
