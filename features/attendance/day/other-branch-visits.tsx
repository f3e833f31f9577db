/*
 * Feeds the shared notice panel with the visits that a branch's members made elsewhere in the gym.
 */
import type { ApiClient } from "@/api/staff-api";
import { formatDateTime } from "@/ui/text/display-dates";
import { otherBranchVisits } from "./notice-pages";
import { NoticePanel } from "./notice-panel";

type OtherBranchVisitsProps = { api: ApiClient; branchId: string; branchName: string };

/** The visits of this branch's own members to other branches. */
export function OtherBranchVisits({ api, branchId, branchName }: OtherBranchVisitsProps) {
  // The branch id is the list key, so another branch starts the list over instead of adding to the
  // old one. Invalid is tested before corrected: a visit that is both reads "Invalidated" and
  // nothing more.
  return (
    <NoticePanel
      title="Other-branch visits"
      info={["A record only — nobody is emailed.", "Corrected and invalidated visits are labelled."]}
      intro={`Members of ${branchName} seen at another branch.`}
      what="other-branch visits"
      empty="No members have visited another branch yet."
      listKey={branchId}
      load={otherBranchVisits(api, branchId)}
      idOf={({ visitId }) => visitId}
      linesOf={({ memberName, memberNumber, visitedBranchName, arrivedAt, invalid, corrected }) => [
        `${memberName} (${memberNumber}) visited ${visitedBranchName}`,
        `${formatDateTime(arrivedAt)}${invalid ? " · Invalidated" : corrected ? " · Corrected" : ""}`,
      ]}
    />
  );
}
