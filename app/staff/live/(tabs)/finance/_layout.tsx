/*
 * Gives the finance tab's routes the shared stack layout for tabs.
 */
import { TabStackLayout } from "@/features/shell/tab-stack-layout";

export default TabStackLayout;
