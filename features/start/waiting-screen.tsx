import { NotBuiltYet } from "@/ui/not-built-yet";

export function WaitingScreen() {
  return <NotBuiltYet title="Waiting for approval" />;
}
