import { NotBuiltYet } from "@/ui/not-built-yet";

export function GateScreen() {
  return <NotBuiltYet title="Gate" />;
}
