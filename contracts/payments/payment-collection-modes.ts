/** The ways in which a gym collects membership payments, in the order in which the settings offer them. */
export const paymentCollectionModes = ["manual_upi", "razorpay", "cash"] as const;

export type PaymentCollectionMode = (typeof paymentCollectionModes)[number];

export const receivingAccountKinds = ["bank", "upi_vpa", "cash_drawer"] as const;

export type ReceivingAccountKind = (typeof receivingAccountKinds)[number];
