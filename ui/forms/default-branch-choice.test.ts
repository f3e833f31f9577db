/*
 * Checks the three outcomes of defaultBranchChoice: a current choice on offer is kept, a single
 * branch replaces one that is not, and several leave none.
 */
import { defaultBranchChoice } from "./default-branch-choice";

test.each([
  { branches: ["a", "b"], current: "b", choice: "b" },
  { branches: ["a", "b"], current: "c", choice: "" },
  { branches: ["a"], current: "c", choice: "a" },
])("of the branches $branches, with $current chosen, $choice is set", ({ branches, current, choice }) => {
  expect(
    defaultBranchChoice(
      branches.map((id) => ({ id })),
      current,
    ),
  ).toBe(choice);
});
