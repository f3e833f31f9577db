import "@expo/metro-runtime";
import "expo";
import "./features/start/background-sync-task";
import { loadScreen } from "./features/shell/load-screens";
import { startBesideOthers } from "./platform/alone-on-device";
import { fetchesScreens, keepScreensLoadable, openedPath } from "./platform/screen-code";

const startRouter = () => {
  keepScreensLoadable();
  require("expo-router/entry");
};

// A phone needs its root at once. A browser fetches the first screen before: the router would show it 300 ms after its frame.
if (fetchesScreens) void Promise.allSettled([loadScreen(openedPath), startBesideOthers()]).then(startRouter);
else startRouter();
