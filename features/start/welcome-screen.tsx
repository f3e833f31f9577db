import { NotBuiltYet } from "@/ui/not-built-yet";

export function WelcomeScreen() {
  return <NotBuiltYet title="Welcome" />;
}
