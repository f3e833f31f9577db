/*
 * A quiet button that leads back to the member's details, or to the staff start screen when the
 * gym or the member is not known, since that route needs both ids.
 */
import { useRouter } from "expo-router";
import { ActionButton } from "@/ui/blocks/action-button";

type BackToMemberProps = { businessId: string | null; memberId: string | null; disabled?: boolean };

export function BackToMember({ businessId, memberId, disabled }: BackToMemberProps) {
  const router = useRouter();
  const goBack = () => {
    if (businessId && memberId) router.dismissTo({ pathname: "/staff/live/members/[memberId]", params: { businessId, memberId } });
    else router.dismissTo("/staff/live");
  };
  return <ActionButton label="Back to member details" variant="quiet" disabled={disabled} onPress={goBack} />;
}
