/*
 * Holds the state of the setup form and runs its submission. A press on the button becomes a piece
 * of work, either creating the gym and then recording the acceptance, or the recording alone. Its
 * outcome is a route to open or a message to show, and useSave carries the busy flag and that
 * message.
 */
import { useState } from "react";
import { useSave } from "@/data/saves/use-save";
import { openScreen } from "@/features/frame/open-screen";
import { EMPTY_SETUP_DRAFT, normalizeSetupInput, type SetupDraft, type SetupErrors } from "./setup-draft";
import { recordSetupLegalAcceptance, type SetupFailureKind, submitGymSetup } from "./submit-gym-setup";

const NOT_RECORDED = "Your gym was created, but acceptance could not be recorded. Retry when the connection is available.";

type Outcome = { route: "/gate" | "/waiting" } | { message: string };

/**
 * A route leaves the form, as another try there would not help; a message keeps the person on it
 * with the draft intact.
 */
const OUTCOMES: Record<SetupFailureKind, Outcome> = {
  network: { message: "Tovrek could not be reached. Check your connection and try again." },
  unauthorized: { route: "/gate" },
  refused: { route: "/waiting" },
  already: { route: "/gate" },
  "rate-limited": { message: "Too many attempts. Wait a minute and try again." },
  server: { message: "Your gym could not be created. Try again." },
};

/**
 * The form of the first gym: filling → creating → recording the acceptance → gate.
 * Once the gym exists, its id is held and only the acceptance is ever sent again.
 */
export function useGymSetup() {
  const [draft, setDraft] = useState(EMPTY_SETUP_DRAFT);
  const [accepted, setAccepted] = useState(false);
  const [errors, setErrors] = useState<SetupErrors>({});
  const { busy, problem, forgetProblem, save } = useSave({ title: "Set up your gym" });
  const [createdGymId, setCreatedGymId] = useState<string | null>(null);

  function submit() {
    forgetProblem();
    // Goes through save so that the text shows in the same place as any other problem.
    if (!accepted) return save(async () => "Please accept the Privacy Policy and Terms to continue.");
    // With an id held, the draft is neither checked nor sent again, so later edits to it have no
    // effect on the gym.
    const work = createdGymId ? () => recordAcceptance(createdGymId) : createGym();
    if (!work) return;
    save(async () => {
      // Whatever is thrown, such as the error for a build without staff sign-in, becomes a message
      // too.
      const outcome = await work().catch((failure: Error): Outcome => ({ message: failure.message }));
      if ("message" in outcome) return outcome.message;
      void openScreen(outcome.route);
      return null;
    });
  }

  /** Null when the form has errors, which then show. */
  function createGym(): (() => Promise<Outcome>) | null {
    const { value, errors: found } = normalizeSetupInput(draft);
    setErrors(found);
    if (!value) return null;
    return async () => {
      const created = await submitGymSetup(value);
      return created.ok ? recordAcceptance(created.businessId) : OUTCOMES[created.failure.kind];
    };
  }

  async function recordAcceptance(businessId: string): Promise<Outcome> {
    const recorded = await recordSetupLegalAcceptance(businessId);
    // Holding the id after a failed recording is what turns the next press into a retry of that
    // step alone.
    setCreatedGymId(recorded ? null : businessId);
    return recorded ? { route: "/gate" } : { message: NOT_RECORDED };
  }

  return {
    draft,
    // Builds on the held draft, so two changes before the next render are both kept.
    change: (field: keyof SetupDraft, text: string) => setDraft((held) => ({ ...held, [field]: text })),
    accepted,
    toggleAccepted: () => setAccepted(!accepted),
    errors,
    message: problem,
    busy,
    isGymCreated: createdGymId !== null,
    submit,
  };
}
