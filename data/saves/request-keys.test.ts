/*
 * Checks that `settled` ends only the key given out last, so that values sent earlier still repeat
 * under theirs.
 */
import { requestKeys } from "./use-request-key";

test("values of unknown outcome keep their key, also when others were sent in between", () => {
  const { keyFor, settled } = requestKeys("note");
  const first = keyFor({ text: "late" });
  const second = keyFor({ text: "later" });
  expect(second).not.toBe(first);
  settled();
  expect(keyFor({ text: "late" })).toBe(first);
  settled();
  expect(keyFor({ text: "late" })).not.toBe(first);
});
