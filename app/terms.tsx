/*
 * Shows the terms screen, which gets no props from the route.
 */
import { TermsScreen } from "@/features/start/terms/terms-screen";

export default function TermsRoute() {
  return <TermsScreen />;
}
