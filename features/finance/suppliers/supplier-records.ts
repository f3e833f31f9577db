import type { ApiClient } from "@/api/staff-api";

export type SupplierApi = ApiClient["supplierFinance"];

// biome-ignore lint/suspicious/noExplicitAny: a procedure of any input.
type Procedure = (...input: any[]) => Promise<unknown>;

type Answer<Call extends Procedure> = Awaited<ReturnType<Call>>;

/** What a write sends beside its request key. */
export type Body<Call extends Procedure> = Omit<Parameters<Call>[0], "requestKey">;

export type Supplier = Answer<SupplierApi["suppliers"]["list"]>["suppliers"][number];
export type SupplierBills = Answer<SupplierApi["bills"]["list"]>;
export type SupplierBill = SupplierBills["bills"][number];
export type SupplierBillHistory = Answer<SupplierApi["bills"]["history"]>;
export type SupplierPayout = Answer<SupplierApi["payouts"]["list"]>["payouts"][number];
export type SupplierCredit = Answer<SupplierApi["credits"]["list"]>["credits"][number];
export type ExpenseClaim = Answer<SupplierApi["claims"]["list"]>["claims"][number];
export type SupplierSummary = Answer<SupplierApi["summary"]>;

/** What the caller may do in the whole section. */
export type SupplierPermissions = SupplierBills["permissions"];
