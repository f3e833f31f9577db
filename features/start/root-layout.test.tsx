/*
 * Renders the root layout with everything around it mocked and checks that the first screen stays
 * away until the fonts are loaded.
 */
import { render, screen } from "@testing-library/react-native";
import type { ReactNode } from "react";
import { Text } from "react-native";
import { SafeAreaInsetsContext } from "react-native-safe-area-context";
import { useFonts } from "@/platform/page/fonts";
import { RootLayout } from "./root-layout";

// Keeps the real module but for the hook, so redrawsForLateFonts still has the value that the
// layout decides by.
jest.mock("@/platform/page/fonts", () => ({ ...jest.requireActual("@/platform/page/fonts"), useFonts: jest.fn() }));
jest.mock("@/platform/page/system-bars", () => ({ NavigationBar: () => null, StatusBar: () => null }));
jest.mock("@/features/frame/new-build", () => ({ NewBuild: () => null }));
jest.mock("./background-sync-task", () => ({}));
jest.mock("./first-launch", () => ({ beginInstallation: async () => undefined }));
// The call sits inside an arrow function because jest hoists this mock above the constant it uses,
// which is filled by the time Stack renders.
jest.mock("expo-router", () => ({ Stack: () => mockFirstScreen(), usePathname: () => "/" }));

const mockFirstScreen = () => <Text>First screen</Text>;

/** As the router tells them. */
const WithInsets = ({ children }: { children: ReactNode }) => (
  <SafeAreaInsetsContext value={{ top: 47, bottom: 34, left: 0, right: 0 }}>{children}</SafeAreaInsetsContext>
);

test("phones draw no text before its font is there, which it would never take on", async () => {
  jest.mocked(useFonts).mockReturnValue([false, null]);
  const { rerender } = await render(<RootLayout />, { wrapper: WithInsets });
  expect(screen.queryByText("First screen")).toBeNull();

  // Only the fonts' answer changes between the two renders, so the screen's arrival can be put
  // down to it.
  jest.mocked(useFonts).mockReturnValue([true, null]);
  await rerender(<RootLayout />);
  expect(await screen.findByText("First screen")).toBeOnTheScreen();
});
