import { NotBuiltYet } from "@/ui/not-built-yet";

export function TermsScreen() {
  return <NotBuiltYet title="Terms and privacy" />;
}
