/*
 * Draws the sheet in which a pass is scanned or typed, and the result that follows. A single hook
 * call in the sheet holds the state and the actions, and its object is handed down, so the parts
 * keep no state of their own. The camera reports through `readCode`, the typed token through
 * `submit`. The scanner makes way for the result card once there is a result and no request is
 * running.
 */
import type { AttendanceBranch } from "@/features/attendance/day/attendance-rights";
import { ActionButton } from "@/ui/blocks/action-button";
import { HeadingRow } from "@/ui/blocks/heading-row";
import { Panel } from "@/ui/blocks/panel";
import { Revealed } from "@/ui/blocks/pinned-bar";
import { StatusLine } from "@/ui/blocks/status-line";
import { ChipScroller } from "@/ui/forms/chip-rows";
import { Field } from "@/ui/forms/field";
import { InlineAction } from "@/ui/forms/inline-action";
import { OptionChip } from "@/ui/forms/option-chip";
import { FullSheet } from "@/ui/sheets/full-sheet";
import { Note } from "@/ui/text/note";
import { PassCamera } from "./pass-camera";
import { ScanResultCard } from "./scan-result-card";
import { type PassScan, type PassScanProps, usePassScan } from "./use-pass-scan";

type PassScanSheetProps = PassScanProps & { onClose: () => void };

/** Checks members in by the pass that they show. */
export function PassScanSheet({ onClose, ...props }: PassScanSheetProps) {
  // Called once, here: a second call further down would have its own state, and camera, typed
  // token and notice would no longer agree.
  const scan = usePassScan(props);
  return (
    <FullSheet title="Scan a member pass" onClose={onClose}>
      <HeadingRow kind="heading" level={2} text="Scan a member pass">
        <InlineAction atEnd label="Close" onPress={onClose} />
      </HeadingRow>
      {scan.result && !scan.busy ? <ScanResultCard result={scan.result} onScanNext={scan.scanAgain} /> : <Scanner scan={scan} branches={props.branches} />}
    </FullSheet>
  );
}

function Scanner({ scan, branches }: { scan: PassScan; branches: readonly AttendanceBranch[] }) {
  const { branch, message, chooseBranch, readCode } = scan;
  // Closed branches are listed as well, marked as closed. The notice also appears without a
  // message while a request is frozen, so that its two ways out stay within reach.
  return (
    <>
      <ChipScroller label="Branch for the scan">
        {branches.map(({ id, name, status }) => (
          <OptionChip key={id} label={status === "active" ? name : `${name} (closed)`} selected={id === branch?.id} onPress={() => chooseBranch(id)} />
        ))}
      </ChipScroller>
      <Note text={`Branch for the scan: ${placeOf(branch)}. The scan records the arrival exactly as the manual check-in does.`} />
      <PassCamera onRead={readCode} />
      {message || scan.isFrozen ? <Stopped scan={scan} /> : null}
      <TypedToken scan={scan} />
    </>
  );
}

/**
 * No branch reads as "not ready". A closed one keeps its name, followed by the request to pick
 * another.
 */
function placeOf(branch: AttendanceBranch | undefined): string {
  if (!branch) return "not ready";
  return branch.status === "active" ? branch.name : `${branch.name} (closed — pick a live branch)`;
}

/** What went wrong, and right below it what sets the camera going again. */
function Stopped({ scan: { message, busy, isFrozen, isLocked, checkSaved, scanAgain, startAnew } }: { scan: PassScan }) {
  // Frozen is decided first: such a request can be checked again or given up, and a plain "Scan
  // again" is not offered beside that. Its buttons stay in place while busy, only disabled; "Scan
  // again" is for a locked scan that is not frozen, and disappears while busy.
  return (
    <Revealed news={message}>
      <StatusLine message={message} tone="danger" />
      {isFrozen ? (
        <>
          <ActionButton variant="quiet" label="Check saved result" disabled={busy} onPress={checkSaved} />
          <ActionButton variant="quiet" label="Start a new scan" disabled={busy} onPress={startAnew} />
        </>
      ) : isLocked && !busy ? (
        <ActionButton variant="quiet" label="Scan again" onPress={scanAgain} />
      ) : null}
    </Revealed>
  );
}

function TypedToken({ scan }: { scan: PassScan }) {
  // The text lives in the hook, and the field is closed to typing while a request runs. Enter and
  // the button both hand the text over as typed; the button also waits for a branch and for more
  // than blanks.
  const { branch, text, busy, setText, submit } = scan;
  return (
    <Panel title="Type the token" info="For passes the camera cannot read. Hardware scanners type the token here exactly as typed text, followed by Enter.">
      <Field
        spokenLabel="Pass token"
        placeholder="tvkp1_…"
        returnKeyType="go"
        value={text}
        editable={!busy}
        onChangeText={setText}
        onSubmitEditing={() => submit(text)}
      />
      <ActionButton label={busy ? "Scanning…" : "Scan pass"} disabled={busy || !text.trim() || !branch} onPress={() => submit(text)} />
    </Panel>
  );
}
