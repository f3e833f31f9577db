/*
 * Lets a page give up while the service still holds its answer, then checks that the server
 * between them still serves the next page. Promises fix the order: the service is asked, the
 * page's connection closes, and only then is the late answer sent.
 */
import { once } from "node:events";
import { createServer, get, type RequestListener } from "node:http";
import type { AddressInfo } from "node:net";

const handOnToService = require("./hand-on-to-service");

test("an answer that comes after its page has gone harms nothing", async () => {
  const [asked, pageGone, answered] = [1, 2, 3].map(() => Promise.withResolvers<void>());
  const service = await listen(async (_request, answer) => {
    answer.on("close", () => answered!.resolve());
    asked!.resolve();
    await pageGone!.promise;
    answer.end("late");
  });
  const handOn = handOnToService(service.address)(() => {});
  const sources = await listen((request, answer) => {
    answer.on("close", () => pageGone!.resolve());
    handOn(request, answer);
  });

  const page = get(`${sources.address}/api/me`).on("error", () => {});
  await asked!.promise;
  page.destroy();
  await answered!.promise;

  // Had the late answer ended the server in between, this would fail. The service no longer waits
  // here, since `pageGone` stays resolved.
  const [next] = await once(get(`${sources.address}/api/me`), "response");
  expect(next.statusCode).toBe(200);
  next.resume();
  sources.close();
  service.close();
});

async function listen(onRequest: RequestListener) {
  // Port 0 lets the system choose a free one, known only once the server listens.
  const server = createServer(onRequest).listen(0, "127.0.0.1");
  await once(server, "listening");
  return { address: `http://127.0.0.1:${(server.address() as AddressInfo).port}`, close: () => server.close() };
}
