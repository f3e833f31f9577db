/** The files that draw the screen of a path: its own and those of the frames around it. */
export function routeFilesOf(path: string, files: readonly string[]): string[] {
  return files.filter((file) => patternOf(file).test(path));
}

/** Folders in brackets group files without a part in the path, "_layout" frames all below it, "[…]" stands for any one name. */
function patternOf(file: string): RegExp {
  const [, name = ""] = /^\.(.*)\.tsx$/.exec(file) ?? [];
  const path = name.replace(/\/\([^)]+\)/g, "").replace(/\/(index|_layout)$/, "");
  return new RegExp(`^${path.replace(/\[[^\]]+\]/g, "[^/]+")}${name.endsWith("/_layout") ? "(/|$)" : "/?$"}`);
}
