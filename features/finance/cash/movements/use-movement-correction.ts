/*
 * Keeps the reason typed for correcting one movement and submits the correction. On record the
 * reason is checked, and the result, be it a problem or a payload, goes to the shared cash write,
 * which is bound to this movement's id.
 */
import { useState } from "react";
import type { CashMovement } from "@/features/finance/cash/cash-records";
import { type CashContext, useCashWrite } from "@/features/finance/cash/use-cash-write";
import type { FormHost } from "@/features/finance/kit/attempt/attempt-form";
import { checkCorrection, type MovementCorrectionBody } from "./movement-rules";

type CorrectMovement = { context: CashContext; movement: CashMovement; host: FormHost };

export function useMovementCorrection({ context, movement, host }: CorrectMovement) {
  const [reason, setReason] = useState("");
  const { id: movementId } = movement;
  const correction = useCashWrite<MovementCorrectionBody>({ context, command: "cash-movement-correct", targetId: movementId, host }, (api, body) =>
    api.movementCorrect({ movementId, ...body }),
  );
  // The check runs on each press with the reason as it stands then. A problem is handed to submit
  // as well, so callers need no branch of their own.
  return { reason, setReason, correction, record: () => correction.submit(checkCorrection(reason, movement)) };
}
