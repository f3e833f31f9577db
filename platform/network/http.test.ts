/*
 * Sends real requests to a local server, to see that the time limit also covers an answer's body
 * and that the headers arrive as meant.
 */
import { createServer, type Server } from "node:http";
import type { AddressInfo } from "node:net";
import { ANSWER_LIMIT_MS } from "./answer-limit";
import { sendHttp } from "./http.web";
import { NoAnswerError } from "./no-answer";

let server: Server;
let arrived: Promise<void>;

beforeAll(async () => {
  let tellArrived = () => {};
  arrived = new Promise((resolve) => {
    tellArrived = resolve;
  });
  // Only `/headers` is ever finished: `/half` stops within its body, and `/silent` gets nothing at
  // all.
  server = createServer((request, response) => {
    if (request.url === "/half") response.write('{"begins":');
    if (request.url === "/headers") response.end(JSON.stringify(request.headers));
    tellArrived();
  });
  await new Promise<void>((resolve) => server.listen(0, resolve));
});
afterAll(() => {
  jest.useRealTimers();
  // `close` alone waits for open connections, and one whose answer never ends could hold it up.
  server.closeAllConnections();
  server.close();
});

test("an answer that never comes, or stops half-way, is given up after its time", async () => {
  // The limit's timer is faked, while what Node needs to move real data keeps running.
  jest.useFakeTimers({ doNotFake: ["setImmediate", "nextTick", "queueMicrotask", "performance"] });
  const address = `http://localhost:${(server.address() as AddressInfo).port}`;
  const silent = sendHttp(`${address}/silent`).catch((failure) => failure);
  const half = await sendHttp(`${address}/half`);
  const rest = half.text().catch((failure) => failure);
  await arrived;
  jest.advanceTimersByTime(ANSWER_LIMIT_MS);
  expect(await silent).toBeInstanceOf(NoAnswerError);
  // The headers had arrived, so `sendHttp` was already done and its `catch` no longer turns the
  // failure into a `NoAnswerError`.
  expect(await rest).toMatchObject({ name: "AbortError" });
});

test("a phone's own cache is told to keep no answer", async () => {
  const address = `http://localhost:${(server.address() as AddressInfo).port}/headers`;
  const answer = await sendHttp(new Request(address, { headers: { "x-other": "stays" } }));
  expect(await answer.json()).toMatchObject({ "cache-control": "no-store", "x-other": "stays" });
});
