/*
 * Wraps the routes below this folder in the live staff layout.
 */
import { LiveStaffLayout } from "@/features/shell/live-staff-layout";

export default LiveStaffLayout;
