import { NotBuiltYet } from "@/ui/not-built-yet";

export function SetupScreen() {
  return <NotBuiltYet title="Set up your gym" />;
}
