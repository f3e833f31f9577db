/*
 * Renders the avatar with its real photo loading and fakes only the server call, the image and the
 * clocks. The tests change refreshKey, photoIds or the member on a mounted avatar, then compare
 * what is shown with how often the server was asked. Answers are kept outside the component, so
 * they are forgotten before each test, while the clock runs on from one test to the next.
 */
import { act, render, screen } from "@testing-library/react-native";
import { Fragment } from "react";
import { forgetPhotoUrls } from "./load-photo-url";
import { MemberPhotoAvatar } from "./member-avatar";

const mockGetPhotoUrl = jest.fn();
jest.mock("@/api/gym-api", () => ({ gymApi: () => ({ memberPhotos: { getPhotoUrl: mockGetPhotoUrl } }) }));

// The picture becomes its address as text, and pressing it reports that it could not be drawn.
// Text is required inside because the factory is lifted above the imports.
jest.mock("@/platform/page/cached-image", () => {
  const { Text } = jest.requireActual("react-native");
  return { CachedImage: ({ url, onError }: { url: string; onError: () => void }) => <Text onPress={onError}>{url}</Text> };
});

const MINUTE = 60_000;
let now = 1_000_000_000_000;
// Both clocks are needed: a photo's expiry is held against Date, the age of an answer against
// performance.
for (const clock of [Date, performance]) jest.spyOn(clock, "now").mockImplementation(() => now);

/**
 * Expiry is in seconds and counted from the moment of this call, not from when the server is
 * asked.
 */
const photo = (url: string, minutes = 5) => ({ url, expires: (now + minutes * MINUTE) / 1000 });
/**
 * The avatar is hidden from screen readers, so the query has to include hidden elements.
 */
const shown = () => screen.getByText(/./, { includeHiddenElements: true });
const avatar = (refreshKey: number, memberId = "m", photoIds?: string) => (
  <MemberPhotoAvatar businessId="gym" memberId={memberId} name="Asha Rao" size={40} photoIds={photoIds} refreshKey={refreshKey} />
);

beforeEach(() => {
  mockGetPhotoUrl.mockReset();
  forgetPhotoUrls();
});

test("an address serves until it runs out, and the photo stays until a better answer comes", async () => {
  mockGetPhotoUrl.mockResolvedValueOnce(photo("first"));
  await render(avatar(0));
  now += 4 * MINUTE;
  await screen.rerender(avatar(1));
  expect([shown().props.children, mockGetPhotoUrl.mock.calls.length]).toEqual(["first", 1]);
  // Five minutes have now passed, and an address that expires exactly now no longer counts as
  // fresh.
  now += MINUTE;
  mockGetPhotoUrl.mockRejectedValueOnce(new Error("no answer")).mockResolvedValueOnce(photo("expired", -1)).mockResolvedValueOnce(photo("second"));
  // Each refresh asks once more, so the key equals the total of calls. Neither the error nor the
  // expired address displaces "first".
  for (const [refreshKey, url] of [
    [2, "first"],
    [3, "first"],
    [4, "second"],
  ] as const) {
    await screen.rerender(avatar(refreshKey));
    expect([shown().props.children, mockGetPhotoUrl.mock.calls.length]).toEqual([url, refreshKey]);
  }
});

test("where the member's photos are known, one that was replaced on another phone is never shown, not even while there is no address of the new one", async () => {
  mockGetPhotoUrl.mockResolvedValueOnce(photo("first")).mockRejectedValueOnce(new Error("no answer")).mockResolvedValueOnce(photo("second"));
  await render(avatar(0));
  // "a" arrives within ten seconds of the answer and is attached to it, so "first" stays. "b"
  // contradicts that and discards it, and the request fails. Without ids the server is asked
  // again, and an empty string settles it as no photo without asking.
  for (const [photoIds, url] of [
    ["a", "first"],
    ["b", "AR"],
    [undefined, "second"],
    ["", "AR"],
  ] as const) {
    await screen.rerender(avatar(0, "m", photoIds));
    expect(shown()).toHaveTextContent(url);
  }
  await screen.rerender(avatar(1));
  expect([shown().props.children, mockGetPhotoUrl.mock.calls.length]).toEqual(["AR", 3]);
});

test("a photo that cannot be drawn gives way to the initials, and its address is not used again", async () => {
  mockGetPhotoUrl.mockResolvedValueOnce(photo("removed")).mockResolvedValueOnce(photo("new"));
  await render(avatar(0));
  await act(async () => shown().props.onPress());
  expect(shown()).toHaveTextContent("AR");
  // The clock has not moved, so "removed" would still be fresh. "new" can only come from its
  // address having been forgotten.
  await screen.rerender(avatar(1));
  expect(shown()).toHaveTextContent("new");
});

test("a row that is used again for another member does not show the face of the one before", async () => {
  let answer = (_: object) => {};
  mockGetPhotoUrl.mockResolvedValueOnce(photo("hers")).mockReturnValueOnce(new Promise((resolve) => (answer = resolve)));
  await render(avatar(0, "her"));
  expect(shown()).toHaveTextContent("hers");
  await screen.rerender(avatar(0, "him"));
  expect(shown()).toHaveTextContent("AR");
  await act(async () => answer(photo("his")));
  expect(shown()).toHaveTextContent("his");
});

test("that somebody has no photo is believed for some minutes", async () => {
  mockGetPhotoUrl.mockRejectedValueOnce({ status: 404 }).mockResolvedValueOnce(photo("first", 10));
  await render(avatar(0));
  now += 4 * MINUTE;
  await screen.rerender(avatar(1));
  expect([shown().props.children, mockGetPhotoUrl.mock.calls.length]).toEqual(["AR", 1]);
  // No photo holds for less than 300,000 ms: at four minutes it is still believed, at exactly five
  // the server is asked again.
  now += MINUTE;
  await screen.rerender(avatar(2));
  expect(shown()).toHaveTextContent("first");
});

test("nobody is asked for who has left the screen before the turn came", async () => {
  const answers: (() => void)[] = [];
  mockGetPhotoUrl.mockImplementation(() => new Promise((resolve) => answers.push(() => resolve(photo("photo")))));
  const list = (members: string) => (
    <>
      {[...members].map((memberId) => (
        <Fragment key={memberId}>{avatar(0, memberId)}</Fragment>
      ))}
    </>
  );
  await render(list("abcdefgh"));
  await screen.rerender(list("fxy"));
  await act(async () => {
    for (const answer of answers) answer();
  });
  // Four run at once, so a to d are asked and e to h wait. When places come free, e, g and h have
  // gone and are skipped, while f, x and y are asked in order. Those three stay unanswered and
  // hold their places in the shared limiter, which a test added below would notice.
  expect(mockGetPhotoUrl.mock.calls.map(([{ memberId }]) => memberId).join("")).toBe("abcdfxy");
});
