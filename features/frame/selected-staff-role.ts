import { useEffect, useState } from "react";
import { getStaffSessionEpoch } from "@/api/session-epoch";
import { readAccount } from "@/auth/read-account";
import type { StaffRole } from "./role-rights";

type RoleRead<Result> = { key: string; role: Result };

/** For the whole application: the newest answer and the read on its way. The session epoch in their keys ends both. */
let lastAnswer: RoleRead<StaffRole | null> | null = null;
let readInFlight: RoleRead<Promise<StaffRole | null>> | null = null;

/** The account's role in the gym. Null until it is known, when it can't be read, and without a membership there. */
export function useSelectedStaffRole(businessId: string | null | undefined): StaffRole | null {
  const [known, setKnown] = useState<{ businessId: string; role: StaffRole | null } | null>(null);
  useEffect(() => {
    if (!businessId) return;
    let current = true;
    void readStaffRole(businessId).then((role) => {
      if (current) setKnown({ businessId, role });
    });
    return () => {
      current = false;
    };
  }, [businessId]);
  return known !== null && known.businessId === businessId ? known.role : null;
}

/** A failed read counts as "no role" until the session changes or another gym is asked for. */
export async function readStaffRole(businessId: string): Promise<StaffRole | null> {
  const key = `${getStaffSessionEpoch()}:${businessId}`;
  if (lastAnswer?.key === key) return lastAnswer.role;
  if (readInFlight?.key === key) return readInFlight.role;
  const read = { key, role: askForRole(businessId) };
  readInFlight = read;
  const role = await read.role;
  lastAnswer = { key, role };
  if (readInFlight === read) readInFlight = null;
  return role;
}

async function askForRole(businessId: string): Promise<StaffRole | null> {
  const me = await readAccount();
  return (me.ok && me.data.memberships.find((membership) => membership.business_id === businessId)?.role) || null;
}
