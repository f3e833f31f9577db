import { NotBuiltYet } from "@/ui/not-built-yet";

export function LiveGymDisplayScreen(_props: { businessId?: string }) {
  return <NotBuiltYet title="Gym QR display" />;
}
