/*
 * Runs `askTwice` over scripted outcomes, where a number is a status and "cut" a rejected request.
 * The network state is mocked as online, since a lost read is sent again only then. Whether a
 * second try is allowed is a flag of the module, so it outlives each call and each test.
 */
import { readNetworkState } from "@/platform/network/network-state";
import { askTwice } from "./ask-twice";

jest.mock("@/platform/network/network-state", () => ({ readNetworkState: jest.fn(async () => ({ connected: true, internetReachable: null })) }));

type Outcome = number | "cut";

/** What each read meets, one try after the other; gives its end and how often it was sent. */
async function read(...outcomes: Outcome[]): Promise<[end: Outcome, asked: number]> {
  let asked = 0;
  const ask = async () => {
    // Past the end of the list a try meets 200: after `["cut"]` the second one does.
    const outcome = outcomes[asked++] ?? 200;
    if (outcome === "cut") throw new Error("The connection was cut");
    return Response.json({}, { status: outcome });
  };
  const end = await askTwice(ask).then(
    ({ status }) => status,
    () => "cut" as const,
  );
  return [end, asked];
}

// An answered read turns the flag on again, which a read lost twice has left off.
beforeEach(() => read(200));

test.each<{ rule: string; met: Outcome[]; end: Outcome; asked: number }>([
  { rule: "a read whose connection is cut is sent again", met: ["cut"], end: 200, asked: 2 },
  { rule: "so is one that meets a fault of the server's", met: [500], end: 200, asked: 2 },
  { rule: "or its limit on requests", met: [429], end: 200, asked: 2 },
  { rule: "a refusal is an answer", met: [403], end: 403, asked: 1 },
  { rule: "nobody asks a third time", met: ["cut", 503], end: 503, asked: 2 },
])("$rule", async ({ met, end, asked }) => {
  expect(await read(...met)).toEqual([end, asked]);
});

test("after a read that was lost twice none is sent again, until one is answered", async () => {
  await read("cut", "cut");
  expect(await read("cut")).toEqual(["cut", 1]);
  // A 404 counts as answered, being below 500 and not 429.
  await read(404);
  expect(await read("cut")).toEqual([200, 2]);
});

test.each([
  { without: "a network", state: { connected: false, internetReachable: null } },
  { without: "the internet behind it", state: { connected: true, internetReachable: false } },
])("nothing is sent again without $without", async ({ state }) => {
  jest.mocked(readNetworkState).mockResolvedValueOnce(state);
  expect(await read("cut")).toEqual(["cut", 1]);
});
