import { act, render, screen } from "@testing-library/react-native";
import { MemberPhotoAvatar } from "./member-avatar";
import type { MemberPhotoUrl } from "./photo-rules";

jest.mock("@/platform/page/cached-image", () => {
  const { Text } = jest.requireActual("react-native");
  return { CachedImage: ({ url, onError }: { url: string; onError: () => void }) => <Text onPress={onError}>{url}</Text> };
});

const inAnHour = () => Date.now() / 1000 + 3600;
const shown = () => screen.getByText(/./, { includeHiddenElements: true });

test("a photo stays until a better answer comes, and one that cannot be drawn gives way to the initials", async () => {
  const answers: (MemberPhotoUrl | Error | null)[] = [
    { url: "first", expires: inAnHour() },
    { url: "expired", expires: 1 },
    new Error("no answer"),
    { url: "second", expires: inAnHour() },
    null,
  ];
  const load = jest.fn(async () => {
    const answer = answers.shift()!;
    if (answer instanceof Error) throw answer;
    return answer;
  });
  const avatar = (refreshKey: number) => <MemberPhotoAvatar memberId="m" name="Asha Rao" load={load} size={40} refreshKey={refreshKey} />;

  await render(avatar(0));
  expect(shown()).toHaveTextContent("first");
  await screen.rerender(avatar(0));
  expect(load).toHaveBeenCalledTimes(1);
  for (const [refreshKey, text] of [
    [1, "first"],
    [2, "first"],
    [3, "second"],
  ] as const) {
    await screen.rerender(avatar(refreshKey));
    expect(shown()).toHaveTextContent(text);
  }
  await act(async () => shown().props.onPress());
  expect(shown()).toHaveTextContent("AR");
  await screen.rerender(avatar(4));
  expect(shown()).toHaveTextContent("AR");
});
