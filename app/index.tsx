/*
 * Opens the application's start address with the shared root index.
 */
import { RootIndex } from "@/features/start/root-index";

export default function RootIndexRoute() {
  return <RootIndex />;
}
