import { gymApi } from "@/api/gym-api";
import { readLocalMemberDetail, withScopeReader } from "@/data/local/readers";
import { TextPanel } from "@/features/frame/text-panel";
import { LoadingBlock } from "@/ui/blocks/loading-block";
import { useAsync } from "@/ui/loading/use-async";
import { decidePreselectForm, memberHitLabel } from "./payment-report";
import { PaymentReportForm, type PaymentReportFormProps } from "./payment-report-form";
import { readOutcome } from "./read-outcome";
import { shownMemberNumber } from "./use-member-search";
import type { SelectedMember } from "./use-report-draft";

type FormFacts = Omit<PaymentReportFormProps, "initialMember" | "notice">;

type PreselectMemberProps = FormFacts & { initialMemberId: string | null; initialMemberLabel: string | null };

/** Opens the form for the member that the route names, if any. */
export function PreselectMember({ initialMemberId, initialMemberLabel, ...form }: PreselectMemberProps) {
  if (initialMemberId === null) return <PaymentReportForm {...form} initialMember={null} />;
  return <PreselectLookup {...form} memberId={initialMemberId} fallbackLabel={initialMemberLabel} />;
}

type PreselectLookupProps = FormFacts & { memberId: string; fallbackLabel: string | null };

function PreselectLookup({ memberId, fallbackLabel, ...form }: PreselectLookupProps) {
  const { accountId, businessId, online } = form;
  const load = useAsync(() => readOutcome(() => readMember({ accountId, businessId, online, memberId })), [accountId, businessId, online, memberId]);
  const member = load.status === "ready" && load.data.ok ? load.data.data : null;
  const { showForm, showUnavailablePanel, initialMember } = decidePreselectForm({ status: load.status, member });
  if (!showForm) return <LoadingBlock what="selected member" />;
  const notice = showUnavailablePanel ? <TextPanel title="Selected member unavailable" text={unavailableCopy(fallbackLabel)} /> : null;
  return <PaymentReportForm {...form} initialMember={initialMember} notice={notice} />;
}

type MemberQuery = Pick<FormFacts, "accountId" | "businessId" | "online"> & { memberId: string };

async function readMember({ accountId, businessId, online, memberId }: MemberQuery): Promise<SelectedMember | null> {
  const member = online
    ? await gymApi(businessId).members.get({ memberId })
    : (await withScopeReader(accountId, businessId, (store) => readLocalMemberDetail(store, memberId, 0)))?.member;
  if (typeof member?.id !== "string") return null;
  return { id: member.id, label: memberHitLabel({ displayName: member.displayName, memberNumber: shownMemberNumber(member) }) };
}

function unavailableCopy(label: string | null): string {
  return label
    ? `“${label}” could not be confirmed. Search for the member below instead.`
    : "The preselected member could not be loaded. Search for the member below instead.";
}
