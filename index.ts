import "@expo/metro-runtime";
import "expo";
import "@/features/start/background-sync-task";
import { loadScreen } from "@/features/frame/load-screens";
import { fetchesScreens, keepScreensLoadable, openedPath } from "@/platform/page/screen-code";
import { startBesideOthers } from "@/platform/storage/device-lock";

const startRouter = () => {
  keepScreensLoadable();
  require("expo-router/entry");
};

// A phone needs its root at once. A browser fetches the first screen before: the router would show it 300 ms after its frame.
if (fetchesScreens) void Promise.allSettled([loadScreen(openedPath), startBesideOthers()]).then(startRouter);
else startRouter();
