import { useLocalSearchParams } from "expo-router";
import type { ReactNode } from "react";
import type { StaffRole } from "@/features/frame/role-rights";
import { TabFrame } from "@/features/frame/tab-frame";
import { LoadingBlock } from "@/ui/blocks/loading-block";
import { SignedInBody } from "./signed-in-body";

export type OnlineTabContext = {
  businessId: string;
  businessName: string;
  role: StaffRole;
  accountId: string;
};

type OnlineTabShellProps = {
  title: string;
  intro: string;
  /** A list may hold one `Rows`, also behind its own gates. */
  kind?: "page" | "list";
  /** Draws the screen's content once account and gym are settled. */
  children: (context: OnlineTabContext) => ReactNode;
};

/** The frame of every screen that needs the network and works for one gym. */
export function OnlineTabShell({ title, intro, kind, children }: OnlineTabShellProps) {
  const { businessId } = useLocalSearchParams();
  const routeBusinessId = typeof businessId === "string" ? businessId : null;
  return (
    <TabFrame title={title} intro={intro} kind={kind} routeBusinessId={routeBusinessId} resolving={<LoadingBlock what="your staff session" />}>
      <SignedInBody title={title} routeBusinessId={routeBusinessId}>
        {children}
      </SignedInBody>
    </TabFrame>
  );
}
