const { join } = require("node:path");
const { getDefaultConfig } = require("expo/metro-config");
const handOnToService = require("./scripts/hand-on-to-service");
const joinSmallParts = require("./scripts/join-small-parts");
const writeLeanPackages = require("./scripts/lean-packages");

const config = getDefaultConfig(__dirname);

// The browser's encrypted database is a WebAssembly file.
config.resolver.assetExts.push("wasm");

const lean = writeLeanPackages(__dirname);

/** What packages bring along, but no build runs. */
const NEVER_RUN = new Set([
  // The client of the server's procedures only passes it on, for the server's side.
  "radash",
  // A developers' list of all routes, which `app.config.ts` turns off.
  "./views/Sitemap",
  // Developers look into the database with it.
  "expo/devtools",
  // The router's next kind of stack, which a layout would have to ask for.
  "./layouts/experimental-stack",
  // Generators, for script engines without them.
  "regenerator-runtime/runtime",
  // React Native's own long lists. `npm run check` leads to ours.
  "./Lists/VirtualizedList",
  "./Lists/VirtualizedSectionList",
]);

config.resolver.resolveRequest = (context, name, platform) => {
  if (NEVER_RUN.has(name) && !context.dev) return { type: "empty" };
  if (name === "valibot" && !context.dev) return { type: "sourceFile", filePath: lean.validator };
  if (name.endsWith("/glyphmaps/Ionicons.json") && !context.dev) return { type: "sourceFile", filePath: lean.icons };
  if (name === "react-native-svg" && platform !== "web" && !context.dev) return { type: "sourceFile", filePath: lean.drawings };
  // React Native's own copy: the router would bring the same one along once more.
  if (name === "@react-native/normalize-colors" && platform !== "web") {
    return context.resolveRequest({ ...context, originModulePath: require.resolve("react-native") }, name, platform);
  }
  return context.resolveRequest(context, name, platform);
};

const serialize = config.serializer.customSerializer;
config.serializer.customSerializer = (entryPath, preModules, graph, options) => {
  if (graph.transformOptions.platform === "web" && !options.dev) joinSmallParts(entryPath, join(__dirname, "features/frame/screen.tsx"), graph);
  return serialize(entryPath, preModules, graph, options);
};

// Set by `npm run dev` alone.
if (process.env.LOCAL_SERVICE) config.server.enhanceMiddleware = handOnToService(process.env.LOCAL_SERVICE);

module.exports = config;
