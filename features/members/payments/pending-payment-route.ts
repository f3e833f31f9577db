type PaymentReport = { businessId: string; reportId: string; status: string };

/** Where a payment that waits for approval is approved; null for any other. */
export function pendingPaymentRoute({ businessId, reportId, status }: PaymentReport) {
  if (!businessId || !reportId || (status !== "pending" && status !== "reported")) return null;
  return { pathname: "/staff/live/(tabs)/finance", params: { businessId, section: "payments", reportId } } as const;
}
