const logic = require("jest-expo/node/jest-preset.js");
const screens = require("jest-expo/ios/jest-preset.js");

// Neither UTC nor a gym's own: a test that takes one for the other fails on every machine. `TZ=Asia/Kolkata npx jest` tries another.
process.env.TZ ??= "America/Bogota";

/** Logic runs under Node (`x.node.ts`, then `x.web.ts`, stands for `x`), screens under the phones' preset. */
module.exports = {
  testTimeout: 90_000,
  // The application's last timers run out, and a worker gives back up to a gigabyte: more than the usual half a second's work.
  workerGracefulExitTimeout: 10_000,
  projects: [
    project("logic", { ...logic, setupFiles: [...(logic.setupFiles ?? []), "<rootDir>/testing/silent-channels.ts"] }, "ts"),
    project("screens", { ...screens, setupFiles: [...screens.setupFiles, "<rootDir>/testing/unmeasured-views.ts"] }, "tsx"),
  ],
};

function project(displayName, preset, extension) {
  const { watchPlugins, passWithNoTests, ...inherited } = preset;
  return {
    ...inherited,
    displayName,
    testMatch: [`<rootDir>/**/*.test.${extension}`],
    moduleNameMapper: { ...preset.moduleNameMapper, "^@/(.*)$": "<rootDir>/$1" },
    moduleFileExtensions: [
      ...(preset.moduleFileExtensions ?? ["ios.ts", "ios.tsx", "native.ts", "native.tsx", "ts", "tsx", "js", "jsx", "json"]),
      "mjs",
      "cjs",
    ],
    transform: withModuleFiles(preset.transform),
    // Packages that ship only ES modules are compiled like our own files.
    transformIgnorePatterns: [
      "/node_modules/(?!.*\\.mjs$)(?!(\\.pnpm|react-native|@react-native|@react-native-community|expo|@expo|@shopify|better-auth|@better-auth|better-call|jose|kysely|@noble|nanostores|rou3|valibot|@orpc|@journeyapps|@standard-schema|standard-navigation|yoga-layout)[/-])",
      "/node_modules/@react-native/babel-preset/",
    ],
    testPathIgnorePatterns: ["/node_modules/", "<rootDir>/(dist|build|android|ios|e2e)/"],
    modulePathIgnorePatterns: ["<rootDir>/(dist|build|android|ios)/"],
  };
}

function withModuleFiles(transform) {
  return Object.fromEntries(Object.entries(transform).map(([pattern, value]) => [pattern === "\\.[jt]sx?$" ? "\\.(m?js|[jt]sx?)$" : pattern, value]));
}
