/** Below this a file of its own costs more to ask for than to bring along. */
const SMALL_BYTES = 6000;

/**
 * The browser's build puts what several screens share into one file for each set of screens: two hundred, most of them of a few
 * lines, of which a screen asks for ninety. Lets the small ones come with the frame that all staff screens stand in, and those
 * that other screens need too with the application's first file.
 */
module.exports = function joinSmallParts(entryPath, framePath, graph) {
  const screensOf = findScreens(entryPath, graph);
  const framed = new Set(screensOf.get(framePath));
  const files = Map.groupBy(screensOf.keys(), (part) => screensOf.get(part).join());
  for (const parts of files.values()) {
    const screens = screensOf.get(parts[0]);
    const bytes = parts.reduce((sum, part) => sum + graph.dependencies.get(part).output[0].data.code.length, 0);
    if (screens.length === 1 || screens.includes(entryPath) || bytes > SMALL_BYTES) continue;
    const { dependencies } = graph.dependencies.get(screens.every((screen) => framed.has(screen)) ? framePath : entryPath);
    for (const absolutePath of parts) {
      dependencies.set(absolutePath, { absolutePath, data: { name: absolutePath, data: { key: absolutePath, asyncType: null, locs: [] } } });
    }
  }
};

/** For each part the screens, and the entry, that can't run without it. */
function findScreens(entryPath, graph) {
  const screensOf = new Map();
  const screens = new Set([entryPath]);
  for (const screen of screens) {
    const parts = new Set([screen]);
    for (const part of parts) {
      for (const { absolutePath, data } of graph.dependencies.get(part).dependencies.values()) {
        const { asyncType } = data.data;
        if (graph.dependencies.has(absolutePath) && asyncType !== "weak" && asyncType !== "worker") (asyncType ? screens : parts).add(absolutePath);
      }
      screensOf.set(part, [...(screensOf.get(part) ?? []), screen]);
    }
  }
  return screensOf;
}
