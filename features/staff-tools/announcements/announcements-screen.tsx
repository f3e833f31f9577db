/*
 * Puts together the announcements tab: the shell supplies the account and the business, the
 * section loads the list through useAnnouncements and shows it once the gate has data. From there
 * the list is passed to a panel per announcement and to the compose sheet, which looks in it for
 * what was sent. The outcomes of a cancel and of a successful send meet in the one status line at
 * the top. The permission to send governs both writing and cancelling.
 */
import { useState } from "react";
import { type OnlineTabContext, OnlineTabShell } from "@/features/shell/online-tab-shell";
import { ActionButton } from "@/ui/blocks/action-button";
import { OutcomeLine } from "@/ui/blocks/outcome-line";
import { Panel } from "@/ui/blocks/panel";
import { EmptyState } from "@/ui/blocks/state-panels";
import { OnlineGate } from "@/ui/loading/online-gate";
import { AnnouncementPanel } from "./announcement-panel";
import { ComposeSheet } from "./compose-sheet";
import { useAnnouncements } from "./use-announcements";

/** What the gym has told its members, and the way to tell them more. */
export function AnnouncementsScreen() {
  return (
    <OnlineTabShell title="Announcements" intro="Notices to members, with delivery and read counts.">
      {(context) => <AnnouncementsSection {...context} />}
    </OnlineTabShell>
  );
}

const ONE_WAY = "Announcements are one-way. Members can mute push and email for them; the in-app inbox is always kept.";

export function AnnouncementsSection({ accountId, businessId }: Pick<OnlineTabContext, "accountId" | "businessId">) {
  const { query, status, say, clear, cancel, cancellingId, isCancelling } = useAnnouncements(businessId);
  // Kept apart from the openings: closing hides the sheet but leaves its key alone, so its
  // contents are not thrown away until the next opening.
  const [isComposing, setIsComposing] = useState(false);
  /** Each opening begins with an empty form. */
  const [openings, setOpenings] = useState(0);
  const compose = () => {
    // Takes away the outcome of the last send or cancel, which would otherwise stand beside a new
    // announcement.
    clear();
    // The number is the key of the sheet. A new key makes React mount it afresh, which resets the
    // draft, the recipient count and the errors held in useCompose.
    setOpenings(openings + 1);
    setIsComposing(true);
  };
  return (
    <OnlineGate state={query} what="announcements" section="Announcements">
      {({ announcements, canSend, branches, plans }) => (
        <>
          <Panel title="Announcements" info={canSend ? ONE_WAY : [ONE_WAY, "Your role can read announcements but not send them."]}>
            {canSend ? <ActionButton label="Write an announcement" onPress={compose} /> : null}
            <OutcomeLine {...status} />
          </Panel>
          {announcements.length === 0 ? <EmptyState title="No announcements" detail="Nothing has been sent to members yet from this gym." /> : null}
          {announcements.map((announcement) => (
            <AnnouncementPanel
              key={announcement.id}
              announcement={announcement}
              canCancel={canSend}
              isCancelling={announcement.id === cancellingId}
              disabled={isCancelling}
              onCancel={() => cancel(announcement)}
            />
          ))}
          <ComposeSheet
            key={openings}
            visible={isComposing}
            onClose={() => setIsComposing(false)}
            accountId={accountId}
            businessId={businessId}
            announcements={announcements}
            branches={branches}
            plans={plans}
            onSent={(text) => {
              // The sheet closes first and the sentence goes to the status line of the list, since
              // a message inside the sheet would vanish with it.
              setIsComposing(false);
              say(text);
            }}
          />
        </>
      )}
    </OnlineGate>
  );
}
