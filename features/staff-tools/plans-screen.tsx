/*
 * Shows a "not built yet" placeholder titled "Membership plans" and ignores the `businessId` it is
 * given.
 */
import { NotBuiltYet } from "@/ui/not-built-yet";

export function PlansScreen(_props: { businessId?: string }) {
  return <NotBuiltYet title="Membership plans" />;
}
