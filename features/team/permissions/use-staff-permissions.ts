/*
 * Reads the five lists behind the permissions page for one business and strips their wrappers,
 * leaving one flat object for the section.
 */
import { gymApi } from "@/api/gym-api";
import { useOnlineQuery } from "@/ui/loading/online-query";

/** All that the page shows, read together: one failure fails all. */
export function useStaffPermissions(businessId: string) {
  return useOnlineQuery(() => readPermissions(businessId), [businessId]);
}

/**
 * Derived from the reader, so a field added to its return value reaches the users of this type
 * without a second declaration.
 */
export type PermissionData = Awaited<ReturnType<typeof readPermissions>>;

async function readPermissions(businessId: string) {
  const api = gymApi(businessId);
  // All five requests start at once. The names on the left are matched by position, so both lists
  // must keep the same order.
  const [staff, managed, finance, measurements, announcements] = await Promise.all([
    api.teamStaff.list(),
    api.branches.manage(),
    api.financeCapabilities.list(),
    api.measurementPermissions.list(),
    api.announcements.permissions(),
  ]);
  return {
    assignments: staff.assignments,
    branches: managed.branches,
    financeGrants: finance.grants,
    measurements: measurements.permissions,
    announcements: announcements.permissions,
  };
}
