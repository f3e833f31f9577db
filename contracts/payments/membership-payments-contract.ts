/*
 * Maps the life of a membership payment report onto HTTP routes, taking the shapes from the
 * payments and resolutions modules. A report is recorded and waits in the queue; the eligible
 * invoices and available endpoints then supply the choices for confirming it. A report that will
 * not be confirmed is resolved instead, and the late-arrival route can still confirm it
 * afterwards. History routes read the result by report or by member.
 */
import { declare } from "@/contracts/fields/declare";
import * as resolutions from "./membership-payment-resolutions";
import * as payments from "./membership-payments";

/**
 * Late arrival needs the resolutionId that resolve returned, or that history shows, so it can only
 * follow a resolution. It answers with the same shape as confirm, and callers can handle both
 * alike. Recording a report and reading the queue share a path and are told apart by method.
 * Routes for one report put reportId before a further segment, which keeps them distinct from the
 * fixed resolve, late-arrival and confirm paths. The endpoints group nests its three routes one
 * level deeper in the contract.
 */
export const membershipPaymentsContract = {
  resolve: declare({
    method: "POST",
    path: "/membership-payment-reports/resolve",
    successStatus: 201,
    summary: "Append an evidence-backed not-paid or duplicate resolution",
    input: resolutions.membershipPaymentResolutionInput,
    output: resolutions.membershipPaymentResolutionOutput,
  }),
  correctLateArrival: declare({
    method: "POST",
    path: "/membership-payment-reports/late-arrival",
    successStatus: 201,
    summary: "Confirm a late non-cash arrival with an immutable linked outcome correction",
    input: resolutions.membershipPaymentLateArrivalInput,
    output: payments.membershipPaymentConfirmOutput,
  }),
  history: declare({
    method: "GET",
    path: "/membership-payment-reports/{reportId}/history",
    summary: "Read preserved report resolution and confirmation history",
    input: resolutions.membershipPaymentReportHistoryInput,
    output: resolutions.membershipPaymentReportHistoryOutput,
  }),
  resolvedReports: declare({
    method: "GET",
    path: "/membership-payment-report-resolutions",
    summary: "List the latest 100 visible resolved reports for history lookup",
    output: resolutions.membershipPaymentResolvedReportsOutput,
  }),
  eligibleInvoices: declare({
    method: "GET",
    path: "/membership-payment-reports/{reportId}/eligible-invoices",
    summary: "List same-member invoices a pending report may be allocated to",
    input: payments.membershipPaymentEligibleInvoicesInput,
    output: payments.membershipPaymentEligibleInvoicesOutput,
  }),
  endpoints: {
    available: declare({
      method: "GET",
      path: "/membership-payment-endpoints/available",
      summary: "List redacted receiving endpoint choices for an authorized pending report",
      input: payments.membershipPaymentEndpointsAvailableInput,
      output: payments.membershipPaymentEndpointsAvailableOutput,
    }),
    list: declare({
      method: "GET",
      path: "/membership-payment-endpoints",
      summary: "List owner-configured receiving accounts and terminals",
      output: payments.membershipPaymentEndpointListOutput,
    }),
    create: declare({
      method: "POST",
      path: "/membership-payment-endpoints",
      successStatus: 201,
      summary: "Configure a stable receiving endpoint and branch aliases",
      input: payments.membershipPaymentEndpointCreateInput,
      output: payments.membershipPaymentEndpointCreateOutput,
    }),
  },
  report: declare({
    method: "POST",
    path: "/membership-payment-reports",
    successStatus: 201,
    summary: "Record a member payment report as pending",
    input: payments.membershipPaymentReportInput,
    output: payments.membershipPaymentReportOutput,
  }),
  queue: declare({
    method: "GET",
    path: "/membership-payment-reports",
    summary: "List pending membership payment reports oldest first",
    output: payments.membershipPaymentReportQueueOutput,
  }),
  memberHistory: declare({
    method: "GET",
    path: "/members/{memberId}/payment-history",
    summary: "List one member payment reports and confirmed payments with queue visibility",
    input: resolutions.membershipPaymentMemberHistoryInput,
    output: resolutions.membershipPaymentMemberHistoryOutput,
  }),
  confirm: declare({
    method: "POST",
    path: "/membership-payment-reports/confirm",
    successStatus: 201,
    summary: "Confirm a report with explicit invoice allocations",
    input: payments.membershipPaymentConfirmInput,
    output: payments.membershipPaymentConfirmOutput,
  }),
};
