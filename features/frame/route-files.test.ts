/*
 * Checks which route files are picked for a path, using a small made-up list in place of the
 * router's own. Expected files stand in the order of that list, because picking only filters it.
 */
import { routeFilesOf } from "./route-files";

const FILES = [
  "./_layout.tsx",
  "./index.tsx",
  "./staff/live/_layout.tsx",
  "./staff/live/(tabs)/_layout.tsx",
  "./staff/live/(tabs)/index.tsx",
  "./staff/live/(tabs)/members/_layout.tsx",
  "./staff/live/(tabs)/members/add.tsx",
  "./staff/live/(tabs)/members/check-in/[memberId].tsx",
  "./staff/live/display.tsx",
];

// In the last case "m1" fills the place of "[memberId]", and all four layouts match as beginnings
// of the path; "add" and "display" do not.
test.each([
  { path: "/", files: ["./_layout.tsx", "./index.tsx"] },
  { path: "/staff/live", files: ["./_layout.tsx", "./staff/live/_layout.tsx", "./staff/live/(tabs)/_layout.tsx", "./staff/live/(tabs)/index.tsx"] },
  {
    path: "/staff/live/members/check-in/m1",
    files: FILES.filter((file) => file.endsWith("_layout.tsx") || file.endsWith("[memberId].tsx")),
  },
])("$path is drawn by its screen and the frames around it", ({ path, files }) => expect(routeFilesOf(path, FILES)).toEqual(files));
