// Opens the application without a network from the files that the page has kept. What the service answers never passes here.
const SERVICE = /^\/(api|trial)\//;
const BUILD_PARTS = /^\/(_expo|assets)\//;

addEventListener("install", () => skipWaiting());
addEventListener("activate", (event) => event.waitUntil(clients.claim()));

addEventListener("fetch", (event) => {
  const { method, mode, url } = event.request;
  const { origin, pathname } = new URL(url);
  if (method !== "GET" || origin !== location.origin || SERVICE.test(pathname)) return;
  if (mode === "navigate") event.respondWith(fetch(event.request).catch(() => kept("/")));
  else if (BUILD_PARTS.test(pathname)) event.respondWith(kept(url).then((file) => (file.ok ? file : fetch(event.request))));
});

async function kept(address) {
  return (await caches.match(address, { ignoreVary: true })) ?? Response.error();
}
