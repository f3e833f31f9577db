import { whenRead } from "@/api/saves";
import { getStaffSessionEpoch } from "@/api/session-epoch";
import { tellProblem } from "@/data/saves/use-save";
import { type FinanceAttemptRow, rowsText } from "./finance-attempt-store";
import type { FinanceWriteFailure } from "./write-failure";

/** A form that says how a write stands, for as long as it is there. */
export type ShownForm = {
  /** The name of what is written: "Record bill". */
  action: () => string;
  /** What is changed, where the lines of the write don't name it. */
  about: () => string | undefined;
  /** False once it was closed, although it may still be drawn. One behind another screen hears of the end, too. */
  isShown: () => boolean;
  /** Whether anybody can read there what it says. */
  isInFront: () => boolean;
  /** What it says of the last request. */
  failure: () => FinanceWriteFailure | null;
  /** The server has answered: why it refused, or null once it is saved. */
  onEnd: (failure: FinanceWriteFailure | null) => void;
};

const forms = new Map<string, Set<ShownForm>>();

export function addShownForm(identity: string, form: ShownForm): () => void {
  const others = forms.get(identity) ?? new Set();
  forms.set(identity, others.add(form));
  return () => {
    others.delete(form);
    if (others.size === 0 && forms.get(identity) === others) forms.delete(identity);
  };
}

export function shownForms(identity: string): ShownForm[] {
  return [...(forms.get(identity) ?? [])].filter(({ isShown }) => isShown());
}

/** Within this time a section that has kept the entries of a refused form brings it back with the reason. */
const COMES_BACK_MS = 300;

type Ending = {
  /** In which it was sent. */
  shift: number;
  action: string;
  about?: string | undefined;
  /** Why it is not saved, or that nobody knows whether it is. */
  problem: FinanceWriteFailure;
  /** This request or an earlier one of the same attempt. */
  mayBeSaved: boolean;
  /** What was sent. */
  rows: readonly FinanceAttemptRow[];
  /** Whether a form in front says it now. */
  isTold: () => boolean;
};

/**
 * Whoever has left a form while it was sending would take the write for saved: anything else is then told in a dialog. So it is where
 * the newest records have taken the form away together with what it said.
 */
export async function tellWhoLeft({ shift, action, about, problem: { kind, message }, mayBeSaved, rows, isTold }: Ending): Promise<void> {
  const wasTold = isTold();
  if (wasTold && kind === "ambiguous") {
    // Newer records take away no unclear outcome that a form says. The end of the session does, which may come to light with them.
    const epoch = getStaffSessionEpoch();
    await whenRead();
    if (epoch === getStaffSessionEpoch()) return;
  }
  // The newest records are drawn by then.
  await passes(0);
  if (wasTold && isTold()) return;
  await passes(COMES_BACK_MS);
  if (isTold()) return;
  const title = `${action} — ${mayBeSaved ? "not confirmed as saved" : "refused"}`;
  await tellProblem({ title, shift, ...(about && { about }) }, { message, ...(!mayBeSaved && { kind }), typed: rowsText(rows) });
}

const passes = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));
