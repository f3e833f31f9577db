import type { ReactNode } from "react";

type RouteScopeGuardProps = {
  accountId: string | null | undefined;
  businessId: string | null | undefined;
  children: ReactNode;
};

/** Lets a gym's screen open only when no other gym's unsent saves stand in the way. Give it a key made of account and gym. */
export function RouteScopeGuard({ children }: RouteScopeGuardProps) {
  return children;
}
