import { family } from "../calls/family";

export const staffCapabilitiesFamily = family("staffCapabilities", {});
