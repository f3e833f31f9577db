const { request } = require("node:http");
const { pipeline } = require("node:stream");

/** For Expo's development server under `npm run dev`: a page asks its own address for the service, which the local server answers. */
module.exports = function handOnToService(service) {
  // Whoever started this process may have ended without ending it.
  process.once("disconnect", () => process.exit());
  return (serve) => (incoming, outgoing, next) => {
    const { url, method, headers } = incoming;
    if (!/^\/(api|trial)\//.test(url)) return serve(incoming, outgoing, next);
    // Each on a connection of its own: the server may just be closing one that was used before.
    const onward = request(service + url, { method, headers, agent: false }, (answer) => {
      // The page has gone meanwhile; to write to it would end the development server.
      if (outgoing.destroyed) return answer.resume();
      outgoing.writeHead(answer.statusCode, answer.headers);
      pipeline(answer, outgoing, () => {});
    });
    onward.on("error", () => outgoing.destroy());
    incoming.pipe(onward);
  };
};
