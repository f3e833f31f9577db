/*
 * Assembles the operator console's contract from the gym, invitation, recovery, account and
 * incident contracts, and adds the overview counts and the sign-in channel settings declared here.
 * The keys of platformContract form the tree by which routes are reached, so renaming a key moves
 * its whole branch while the HTTP paths stay as they are.
 */
import * as v from "valibot";
import { declare } from "@/contracts/fields/declare";
import { clientRefSchema, instant, instantWithDigits, nonNegativeInteger } from "@/contracts/fields/fields";
import { platformAuthContract, platformMeOutput } from "./platform-accounts";
import { platformGymsContract } from "./platform-gyms";
import { platformIncidentsContract } from "./platform-incidents";
import { platformOwnerInvitesContract } from "./platform-owner-invites";
import { resolverRecoveryContract } from "./recovery";

/**
 * Sits beside the counts in each overview group, so every group reports its own truncation.
 */
const truncated = v.boolean();

/** A group is null where the operator's scope doesn't cover it. */
export const platformOverviewOutput = v.strictObject({
  gyms: v.nullable(v.strictObject({ total: nonNegativeInteger, truncated })),
  incidents: v.nullable(v.strictObject({ open: nonNegativeInteger, closed: nonNegativeInteger, truncated })),
  recoveryCases: v.nullable(v.strictObject({ needingAction: nonNegativeInteger, completed: nonNegativeInteger, truncated })),
  consentRequests: v.nullable(v.strictObject({ awaitingAction: nonNegativeInteger, truncated })),
  asOf: instantWithDigits(6),
});

const channelSwitch = v.object({ enabled: v.boolean() });

/**
 * Email is fixed to true, so a response showing it disabled fails validation. updatedAt may be
 * null, and version may be 0.
 */
export const authChannelsOutput = v.object({
  email: v.object({ enabled: v.literal(true) }),
  sms: channelSwitch,
  whatsapp: channelSwitch,
  version: nonNegativeInteger,
  updatedAt: v.nullable(instant),
});

/**
 * Both switches must be sent even when only one changes. There is no email key, and the strict
 * object refuses one. expectedVersion accepts 0 because the version read from the settings can be
 * 0 as well.
 */
export const setAuthChannelsInput = v.strictObject({
  clientRef: clientRefSchema,
  expectedVersion: nonNegativeInteger,
  sms: v.boolean(),
  whatsapp: v.boolean(),
});

export const platformOverviewContract = {
  overview: declare({ method: "GET", path: "/platform/overview", summary: "Read scoped platform overview counts", output: platformOverviewOutput }),
};

/** The console of the service's operator. */
export const platformContract = {
  gyms: platformGymsContract,
  overview: platformOverviewContract,
  ownerInvites: platformOwnerInvitesContract,
  recovery: resolverRecoveryContract,
  auth: platformAuthContract,
  incidents: platformIncidentsContract,
  settings: {
    getAuthChannels: declare({
      method: "GET",
      path: "/platform/settings/auth-channels",
      summary: "Read sign-in channel settings",
      output: authChannelsOutput,
    }),
    setAuthChannels: declare({
      method: "PUT",
      path: "/platform/settings/auth-channels",
      summary: "Change sign-in channel settings",
      input: setAuthChannelsInput,
      output: authChannelsOutput,
    }),
  },
  me: declare({ method: "GET", path: "/platform/me", summary: "Signed-in platform operator", output: platformMeOutput }),
};
