/*
 * Holds back a gym's screen until it is decided whether the gym may be entered. The decision comes
 * from `readScopeEntry`; for a gym that may open, its time zone is awaited next, and only then are
 * the children drawn, inside `InGymTimeZone`. A blocked gym gets a panel with the way home
 * instead.
 */
import { type ReactNode, useEffect, useState } from "react";
import type { RouteScopeEntry } from "@/data/local/scopes/scope-decisions";
import { LoadingBlock } from "@/ui/blocks/loading-block";
import { BackHome } from "./back-home";
import { holdGymTimeZone } from "./hold-gym-time-zone";
import { InGymTimeZone } from "./in-gym-time-zone";
import { readScopeEntry } from "./read-scope-entry";
import { TextPanel } from "./text-panel";

type Id = string | null | undefined;

type RouteScopeGuardProps = { accountId: Id; businessId: Id; children: ReactNode };

/**
 * Lets a gym's screen open only when no other gym's unsent saves stand in the way. It decides once: give it a key made of
 * account and gym.
 */
export function RouteScopeGuard({ accountId, businessId, children }: RouteScopeGuardProps) {
  // Without an account or a gym there is nothing to check, and the children are drawn at once.
  const [entry, setEntry] = useState<"checking" | RouteScopeEntry>(accountId && businessId ? "checking" : "stay");
  useEffect(() => {
    if (!accountId || !businessId) return;
    let current = true;
    void readScopeEntry(accountId, businessId).then(async (decided) => {
      // A blocked gym must not get here: holding its zone would clear the one of the gym that
      // stays open.
      if (current && decided !== "blocked-unsent") await holdGymTimeZone(accountId, businessId);
      // Asked again because the guard may have gone during the wait for the zone.
      if (current) setEntry(decided);
    });
    return () => {
      current = false;
    };
  }, [accountId, businessId]);

  if (entry === "checking") return <LoadingBlock what="gym access" />;
  if (entry !== "blocked-unsent") return <InGymTimeZone>{children}</InGymTimeZone>;
  return (
    <TextPanel title="Switch gyms in the gym picker" text={BLOCKED_COPY}>
      <BackHome />
    </TextPanel>
  );
}

const BLOCKED_COPY =
  "This link opens a different gym while another gym still has unsent saves on this phone. They wait on this phone and are sent when that gym is opened again. Return to the live staff home and choose a gym there — unsent saves are reviewed before the switch.";
