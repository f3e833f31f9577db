import { NotBuiltYet } from "@/ui/not-built-yet";

export function RootIndex() {
  return <NotBuiltYet title="Start" />;
}
