/*
 * Shows the quick actions on a member's record and starts what each one leads to. Check-in and
 * payment open other screens, editing opens a modal over this one, and archiving runs in place,
 * with its result in the status line beneath the tiles. Check-in and payment are there for active
 * members only, and check-in gives up its emphasis once a visit can be checked out.
 */
import { useRouter } from "expo-router";
import { useState } from "react";
import { StyleSheet } from "react-native";
import { MemberEditModal } from "@/features/members/edit/member-edit-modal";
import { MessageOnWhatsapp } from "@/features/members/messages/message-on-whatsapp";
import { noteMemberName } from "@/features/members/payments/noted-member-name";
import { isCheckOutOffered, isHere } from "@/features/members/visits/visit-offers";
import { useNow } from "@/platform/page/clock";
import { ActionTile } from "@/ui/blocks/action-tile";
import { StatusLine } from "@/ui/blocks/status-line";
import { WrapRow } from "@/ui/blocks/wrap-row";
import type { IconName } from "@/ui/theme/icon";
import type { MemberPanelContext } from "./member-record";
import { useArchiving } from "./use-archiving";

/** What the desk does with the member. A message needs the number, so it is there only while that is shown. */
export function MemberActions({ isPhoneShown, ...context }: MemberPanelContext & { isPhoneShown: boolean }) {
  const { businessId, memberId, role, record } = context;
  const { displayName, memberNumber, phone, status } = record.member;
  // Any other status is treated alike: no check-in, no payment, and "Restore" in place of
  // "Archive".
  const isActive = status === "active";
  // Five stand in rows of three and two, so that none is alone.
  const width = isActive && phone && isPhoneShown ? 96 : 72;
  // Whether a visit still counts as here depends on the time as well as on the visit.
  const now = useNow();
  // The bar below then has the main action.
  const mayLeave = record.visits.some((visit) => isHere(visit, now) && isCheckOutOffered(context, visit.branchId));
  const router = useRouter();
  // The modal is rendered all along, and this flag alone shows or hides it.
  const [isEditing, setIsEditing] = useState(false);
  // Its busy state disables the tile, so a second press cannot start another change while one is
  // under way.
  const archiving = useArchiving({ businessId, memberId, status });
  const checkIn = () => router.navigate({ pathname: "/staff/live/members/check-in/[memberId]", params: { businessId, memberId } });
  // The route carries ids only, so the name is noted first, before the payment screen opens. "Asha
  // Rao" with the number 12 becomes "Asha Rao · #12"; without a number the empty part is filtered
  // out, and no separator is left behind.
  const pay = () => {
    noteMemberName(memberId, [displayName, memberNumber && `#${memberNumber}`].filter(Boolean).join(" · "));
    router.navigate({ pathname: "/staff/live/payments/record", params: { businessId, memberId } });
  };
  return (
    <>
      <WrapRow>
        {isActive ? (
          <>
            <QuickAction width={width} primary={!mayLeave} icon="log-in-outline" label="Check in" onPress={checkIn} />
            <QuickAction width={width} icon="card-outline" label="Payment" onPress={pay} />
          </>
        ) : null}
        <QuickAction width={width} icon="pencil-outline" label="Edit" onPress={() => setIsEditing(true)} />
        {phone && isPhoneShown ? (
          <MessageOnWhatsapp
            phone={phone}
            memberName={displayName}
            businessId={businessId}
            memberId={memberId}
            trigger={(open) => <QuickAction width={width} icon="logo-whatsapp" label="WhatsApp" onPress={open} />}
          />
        ) : null}
        <QuickAction
          width={width}
          icon={isActive ? "archive-outline" : "refresh-outline"}
          label={isActive ? "Archive" : "Restore"}
          disabled={archiving.busy}
          onPress={archiving.change}
        />
      </WrapRow>
      <StatusLine {...archiving.status} />
      <MemberEditModal
        branches={record.branches}
        businessId={businessId}
        member={record.member}
        role={role}
        visible={isEditing}
        onClose={() => setIsEditing(false)}
      />
    </>
  );
}

type QuickActionProps = { icon: IconName; label: string; onPress: () => void; disabled?: boolean; primary?: boolean; width: number };

/**
 * The width is taken out here because it becomes a style, while everything else goes to the tile
 * as it is. It is a lower bound, not a fixed size.
 */
function QuickAction({ width, ...tile }: QuickActionProps) {
  return <ActionTile {...tile} style={[styles.action, { minWidth: width }]} />;
}

const styles = StyleSheet.create({
  action: { minHeight: 64 },
});
