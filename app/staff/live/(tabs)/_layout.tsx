/*
 * Lays out the routes of this group with the staff tabs.
 */
import { StaffTabsLayout } from "@/features/shell/staff-tabs-layout";

export default StaffTabsLayout;
