import { useState } from "react";
import type { MemberMeasurement } from "@/features/members/record/member-record";
import { ActionButton } from "@/ui/blocks/action-button";
import { LoadingBlock } from "@/ui/blocks/loading-block";
import { Panel } from "@/ui/blocks/panel";
import { StatusLine } from "@/ui/blocks/status-line";
import { useHeld } from "@/ui/forms/use-held";
import { Note } from "@/ui/text/note";
import { type MeasurementAccess, useMeasurementAccess } from "./measurement-access";
import { MeasurementsBody, type OpenSheet } from "./measurements-body";

type MemberMeasurementsSectionProps = {
  businessId: string;
  memberId: string;
  memberStatus: "active" | "archived";
  online: boolean;
  /** Where it is known already; else the panel asks. */
  access?: MeasurementAccess | null;
  /** The newest first; null when they could not be read. */
  measurements: readonly MemberMeasurement[] | null;
};

const INFO = ["Weight and body measurements, with history and a chart.", "Corrections keep the earlier value on record."];

/** Health data: nothing of it is kept on the phone, and nothing is shown before the server has said who may see it. */
export function MemberMeasurementsSection({ online, access: known = null, measurements, ...member }: MemberMeasurementsSectionProps) {
  const [sheet, setSheet] = useState<OpenSheet | null>(null);
  const { access: newest, askAgain } = useMeasurementAccess({ businessId: member.businessId, online, known });
  // When the right or the network goes, an open form would close as after a good save: its own save is refused in words.
  const isHeld = sheet !== null && !(online && newest?.kind === "allowed");
  const access = useHeld(newest, isHeld);
  const entries = useHeld(measurements, isHeld);
  if (!online && !isHeld) return <Explanation text="Measurements need a connection. Health data is never stored on this phone for offline use." />;
  switch (access?.kind) {
    case undefined:
      return (
        <Panel title="Measurements">
          <LoadingBlock what="measurement access" />
        </Panel>
      );
    case "denied":
      return null;
    case "failed":
      return (
        <Panel title="Measurements">
          <StatusLine tone="danger" message={access.message} />
          <ActionButton label="Try again" variant="quiet" onPress={askAgain} />
        </Panel>
      );
    case "explained":
      return (
        <Explanation text="Measurements are personal health data. Only the owner, administrators and staff the owner has allowed can see or record them. Ask the owner to turn on “can record measurements” for you." />
      );
    case "allowed":
      return (
        <Panel title="Measurements" info={INFO}>
          <MeasurementsBody {...member} entries={entries ?? []} sheet={sheet} onSheet={setSheet} />
        </Panel>
      );
  }
}

function Explanation({ text }: { text: string }) {
  return (
    <Panel title="Measurements">
      <Note text={text} />
    </Panel>
  );
}
