/*
 * Hands the router the root layout that wraps the application's routes.
 */
import { RootLayout } from "@/features/start/root-layout";

export default RootLayout;
