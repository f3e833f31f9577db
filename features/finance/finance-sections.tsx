/*
 * Ties each finance section's id to its label, its code and its screen, and draws the chosen one.
 * The loaders in `code` serve both the loading ahead and the lazy components, so a module fetched
 * early is ready when its section is drawn. A new section needs an entry in the list, a loader, a
 * lazy component and a case in `drawSection`.
 */
import { type ComponentType, lazy, Suspense } from "react";
import { comes } from "@/features/frame/load-screens";
import { openInNewBuild } from "@/features/frame/new-build";
import { LoadingBlock } from "@/ui/blocks/loading-block";
import type { FinanceSectionContext } from "./finance-section-context";

/** In the order of the rail, the same for everybody: each section decides for itself what it shows or refuses. */
export const FINANCE_SECTIONS = [
  { id: "overview", label: "Overview" },
  { id: "payments", label: "Payments" },
  { id: "invoices", label: "Invoices" },
  { id: "cash", label: "Cash" },
  { id: "suppliers", label: "Suppliers" },
  { id: "reports", label: "Reports" },
  { id: "openingBalances", label: "Opening balances" },
  { id: "razorpay", label: "Razorpay" },
  { id: "access", label: "Access" },
] as const;

/**
 * Derived from the list, so an added entry widens the type, and the compiler then demands a loader
 * for it in `code`.
 */
export type FinanceSectionId = (typeof FINANCE_SECTIONS)[number]["id"];

/**
 * The match is exact: "openingBalances" passes, "opening-balances" does not.
 */
export function isFinanceSection(id: string): id is FinanceSectionId {
  return FINANCE_SECTIONS.some((section) => section.id === id);
}

/** The code of a section comes when it is first opened. */
const code = {
  // Each import sits in a function so that nothing loads until it is called, and its path is
  // written out because the bundler has to find it at build time.
  overview: () => import("@/features/finance/overview/finance-home"),
  payments: () => import("@/features/finance/payments/payments-screen"),
  invoices: () => import("@/features/finance/invoices/invoices-screen"),
  cash: () => import("@/features/finance/cash/cash-screen"),
  suppliers: () => import("@/features/finance/suppliers/suppliers-screen"),
  reports: () => import("@/features/finance/reports/reports-screen"),
  openingBalances: () => import("@/features/finance/opening-balances/opening-screen"),
  razorpay: () => import("@/features/finance/razorpay/razorpay-screen"),
  access: () => import("@/features/finance/access/access-screen"),
} satisfies Record<FinanceSectionId, () => Promise<object>>;

/** Lets the code of a section come while the hub still asks what the caller may see. */
export async function loadFinanceSection(id: FinanceSectionId): Promise<void> {
  // Drawing the section asks again, and says what went wrong.
  const isComing = await comes(code[id]()).catch(() => true);
  // Reached only when `comes` answers false. A rejected import was turned into true above, so a
  // failed load alone does not lead here.
  if (!isComing) await openInNewBuild();
}

/**
 * Lazy components are made once, at module level. Made during a drawing, each would be a new type
 * every time, and React would mount the section afresh and drop its state.
 */
const FinanceHome = section(code.overview, (module) => module.FinanceHome);
const PaymentsScreen = section(code.payments, (module) => module.PaymentsScreen);
const InvoicesScreen = section(code.invoices, (module) => module.InvoicesScreen);
const CashScreen = section(code.cash, (module) => module.CashScreen);
const SuppliersScreen = section(code.suppliers, (module) => module.SuppliersScreen);
const ReportsScreen = section(code.reports, (module) => module.ReportsScreen);
const OpeningScreen = section(code.openingBalances, (module) => module.OpeningScreen);
const RazorpayScreen = section(code.razorpay, (module) => module.RazorpayScreen);
const AccessScreen = section(code.access, (module) => module.AccessScreen);

type FinanceSectionProps = {
  id: FinanceSectionId;
  context: FinanceSectionContext;
  initialReportId?: string;
  onOpenSection: (id: string) => void;
};

/**
 * The key gives every section a boundary of its own: a change of section shows the loading block
 * instead of holding on to the old screen. It also means that a section left and opened again
 * starts with fresh state.
 */
export function FinanceSection({ id, ...props }: FinanceSectionProps) {
  return (
    <Suspense key={id} fallback={<LoadingBlock what="this section" />}>
      {drawSection(id, props)}
    </Suspense>
  );
}

/**
 * Written as a switch because the props differ: the overview can send the caller to other
 * sections, payments takes a first selection, and the rest need the context alone.
 */
function drawSection(id: FinanceSectionId, { context, initialReportId, onOpenSection }: Omit<FinanceSectionProps, "id">) {
  switch (id) {
    case "overview":
      return <FinanceHome context={context} onOpenOpeningBalances={() => onOpenSection("openingBalances")} onOpenSection={onOpenSection} />;
    case "payments":
      // The id stays with the hub, so payments gets the same first selection again whenever the
      // caller comes back to it.
      return <PaymentsScreen context={context} initialSelectedId={initialReportId} />;
    case "invoices":
      return <InvoicesScreen context={context} />;
    case "cash":
      return <CashScreen context={context} />;
    case "suppliers":
      return <SuppliersScreen context={context} />;
    case "reports":
      return <ReportsScreen context={context} />;
    case "openingBalances":
      return <OpeningScreen context={context} />;
    case "razorpay":
      return <RazorpayScreen context={context} />;
    case "access":
      return <AccessScreen context={context} />;
  }
}

/**
 * `lazy` expects a module whose component is its `default` export. The screens are named exports,
 * so `pick` takes out the right one and it is wrapped in that shape, with the props type inferred
 * from the component.
 */
function section<Module, Props extends object>(load: () => Promise<Module>, pick: (module: Module) => ComponentType<Props>) {
  return lazy(async () => ({ default: pick(await load()) }));
}
