/*
 * Checks how `useFurtherPages` joins a first page that is read anew to the further pages below it.
 * Items are single letters that are their own ids, and a list is compared as one string of its
 * letters and its `more` state. `openList` starts each test with "abc" and gives the answers of
 * the next two pages by hand, so a first page can change before, during or after a further read.
 */
import { act, renderHook } from "@testing-library/react-native";
import { type Page, useFurtherPages } from "./use-pages";

const pageOf = (items: string, nextCursor: string | null = null): Page<string> => ({ items: [...items], nextCursor });

/** A list whose first page is "abc", with the answers of its further pages given by hand. */
async function openList() {
  // Each call takes the next promise off the list; `second` and `third` still hold theirs, so they
  // can be resolved afterwards.
  const loadPage = jest.fn((_cursor: string) => answers.shift()!.promise);
  const answers = [1, 2].map(() => Promise.withResolvers<Page<string> | null>());
  const [second, third] = answers;
  const { result, rerender } = await renderHook(
    ({ first }: { first: Page<string> }) => useFurtherPages({ listKey: "list", first, idOf: (item) => item, loadPage }),
    { initialProps: { first: pageOf("abc", "after c") } },
  );
  return {
    loadPage,
    // `void` keeps `act` from waiting for the page, which the test gives only later.
    loadMore: () => act(async () => void result.current.loadMore()),
    answerSecond: (page: Page<string>) => act(async () => second!.resolve(page)),
    answerThird: (page: Page<string>) => act(async () => third!.resolve(page)),
    readFirstAgain: (first: Page<string>) => rerender({ first }),
    shown: () => `${result.current.items?.join("")} ${result.current.more}`,
  };
}

test.each([
  { rule: "items that came in front push none out between the pages", first: "xyabc", shown: "xyabcdef idle" },
  { rule: "nor do they when the first page has no room for the old ones", first: "xya", shown: "xyabcdef idle" },
  { rule: "an item that has gone from the first page is not kept", first: "acd", shown: "acdef idle" },
  { rule: "also when it was the last one there", first: "abd", shown: "abdef idle" },
  { rule: "an item that has moved to the front stands there alone", first: "eab", shown: "eabcdf idle" },
  { rule: "where others may have come in between, the list begins anew", first: "xyz", shown: "xyz idle" },
])("a first page that is read again: $rule", async ({ first, shown }) => {
  const list = await openList();
  await list.loadMore();
  // The "c" is already in the first page and is left out, so "abc" and "cdef" make "abcdef".
  await list.answerSecond(pageOf("cdef", "after f"));
  expect(list.shown()).toBe("abcdef idle");
  // The last letter of the new page that the old list knows decides what stays below. For "eab"
  // that is "b": "cdef" follows it, and "e" is dropped because it now stands in front, which gives
  // "eabcdf".
  await list.readFirstAgain(pageOf(first, "new"));
  expect(list.shown()).toBe(shown);
  await list.loadMore();
  // The place of the blank is the number of items shown, such as 8 for "xyabcdef idle". Kept pages
  // read on from their own cursor, a list begun anew from that of its first page.
  expect(list.loadPage).toHaveBeenLastCalledWith(shown.includes("f") ? "after f" : "new", shown.indexOf(" "));
});

test("items that come while the next page is on its way push none out either, however many come one after another", async () => {
  const list = await openList();
  await list.loadMore();
  await list.readFirstAgain(pageOf("xya", "after a"));
  expect(list.shown()).toBe("xyabc loading");
  await list.answerSecond(pageOf("def"));
  expect(list.shown()).toBe("xyabcdef end");
  // Of the old items this page knows only "x", which came with the reread before it, so the list
  // must be joined to the latest first page and not to "abc".
  await list.readFirstAgain(pageOf("vwx", "after x"));
  expect(list.shown()).toBe("vwxyabcdef end");
});

test("a page that comes for a list that has begun anew is not added", async () => {
  const list = await openList();
  await list.loadMore();
  await list.readFirstAgain(pageOf("xyz", "after z"));
  // This late answer also ends the run under way; until then another `loadMore` for the same list
  // key does nothing.
  await list.answerSecond(pageOf("def"));
  expect(list.shown()).toBe("xyz idle");
  await list.loadMore();
  await list.answerThird(pageOf("ab"));
  expect(list.shown()).toBe("xyzab end");
});
