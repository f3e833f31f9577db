/*
 * Shows the staff sign-in screen, which gets no props here.
 */
import { StaffLoginScreen } from "@/features/start/sign-in/staff-login-screen";

export default function StaffLoginRoute() {
  return <StaffLoginScreen />;
}
