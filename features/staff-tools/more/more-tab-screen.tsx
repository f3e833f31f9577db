/*
 * Puts together the "More" tab: the account card, the choice of theme, the menu groups, the app
 * version and the sign-out panel. The shell supplies the gym and the role, the session supplies
 * the person, and both meet in `MoreList`. The list is wrapped in the theme transition, so a theme
 * chosen here fades in over the whole of it.
 */
import { StyleSheet, View } from "react-native";
import { useKnownStaffSession } from "@/auth/use-staff-session";
import { type OnlineTabContext, OnlineTabShell } from "@/features/shell/online-tab-shell";
import { AppVersionPanel } from "@/features/shell/updates/app-version-panel";
import { AppearancePicker } from "@/features/staff-tools/appearance/appearance-picker";
import { ThemeTransition } from "@/features/staff-tools/appearance/theme-transition";
import { spacingTokens } from "@/ui/theme/tokens";
import { AccountCard } from "./account-card";
import { MenuPanel } from "./menu-panel";
import { visibleMenuGroups } from "./more-menu";
import { SignOutPanel } from "./sign-out-panel";
import { useAnnouncementAccess } from "./use-announcement-access";

/** Who is signed in, the ways to everything that is no daily work at the desk, and the way out. */
export function MoreTabScreen() {
  return (
    <OnlineTabShell title="More" intro="Your team, gym settings and plans.">
      {(context) => <MoreList context={context} />}
    </OnlineTabShell>
  );
}

export function MoreList({ context: { businessId, businessName, role } }: { context: OnlineTabContext }) {
  const session = useKnownStaffSession();
  // The access is false until the server answers yes, so the groups are worked out again when it
  // does, and a link that hangs on this right can appear after the first drawing.
  const groups = visibleMenuGroups(role, useAnnouncementAccess(businessId));
  // Not every state of the session has an e-mail. Without one the card gets neither name nor
  // address and falls back to its general wording.
  const person = "email" in session.state ? session.state : null;
  return (
    <ThemeTransition>
      <View style={styles.body}>
        <AccountCard name={person?.name} email={person?.email} role={role} gymName={businessName} />
        <AppearancePicker />
        {groups.map(({ title, entries }) => (
          <MenuPanel key={title} title={title} entries={entries} businessId={businessId} />
        ))}
        <AppVersionPanel />
        <SignOutPanel session={session} />
      </View>
    </ThemeTransition>
  );
}

const styles = StyleSheet.create({ body: { gap: spacingTokens.md } });
