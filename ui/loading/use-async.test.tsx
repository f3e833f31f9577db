import { act, renderHook } from "@testing-library/react-native";
import { useAsync } from "./use-async";

/** Loads whose answers are given by hand, in any order. */
function heldLoads() {
  const answers: { resolve: (data: string) => void; reject: (error: unknown) => void }[] = [];
  const load = () => new Promise<string>((resolve, reject) => answers.push({ resolve, reject }));
  const answer = (index: number, data: string) => act(async () => answers[index]!.resolve(data));
  const fail = (index: number, error: unknown) => act(async () => answers[index]!.reject(error));
  return { load, answer, fail };
}

test("a reload keeps ready data on screen, but not a failure", async () => {
  const { load, answer, fail } = heldLoads();
  const { result } = await renderHook(() => useAsync(load, []));
  const { reload } = result.current;
  await answer(0, "old");
  await act(async () => reload());
  expect(result.current).toEqual({ status: "ready", data: "old", reload });
  await fail(1, "a plain text");
  expect(result.current).toEqual({ status: "error", message: "Something went wrong.", reload });
  await act(async () => reload());
  expect(result.current.status).toBe("loading");
  await fail(2, new Error("No such gym."));
  expect(result.current).toMatchObject({ status: "error", message: "No such gym." });
});

test("under a new key neither the old data nor a late answer for the old one ever shows", async () => {
  const { load, answer } = heldLoads();
  const drawn: string[] = [];
  const draw = ({ account }: { account: string }) => {
    const state = useAsync(load, [account]);
    drawn.push(`${account}: ${state.status === "ready" ? state.data : state.status}`);
    return state;
  };
  const { rerender } = await renderHook(draw, { initialProps: { account: "a" } });
  await answer(0, "of a");
  await rerender({ account: "b" });
  await rerender({ account: "c" });
  await answer(1, "of b");
  await answer(2, "of c");
  expect([...new Set(drawn)]).toEqual(["a: loading", "a: of a", "b: loading", "c: loading", "c: of c"]);
});
