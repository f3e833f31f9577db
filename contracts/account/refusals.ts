/** Why the service refuses calls about accounts; the phone tells them apart by these very words. */
export type AccountRefusal = "onboarding is already complete";
