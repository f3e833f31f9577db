import { createContext, type ReactNode, use, useCallback, useEffect, useMemo, useState } from "react";
import { useLatest } from "./latest";
import { type RefreshTask, runRefreshTasks } from "./refresh-tasks";

/** What a section offers to the pull-to-refresh of its screen. */
export type ScreenRefreshSlot = { reload: RefreshTask };

type SlotReader = () => ScreenRefreshSlot;

type Registry = {
  register: (id: number, readSlot: SlotReader) => void;
  unregister: (id: number) => void;
  /** The slots in the order of their registration. */
  snapshot: () => ScreenRefreshSlot[];
  isEmpty: boolean;
};

const RegistryContext = createContext<Registry | null>(null);

let lastSlotId = 0;

/** Wraps a screen whose sections reload together. */
export function ScreenRefreshProvider({ children }: { children: ReactNode }) {
  const [readers, setReaders] = useState<ReadonlyMap<number, SlotReader>>(new Map());
  const register = useCallback((id: number, readSlot: SlotReader) => setReaders((held) => new Map(held).set(id, readSlot)), []);
  const unregister = useCallback(
    (id: number) =>
      setReaders((held) => {
        const rest = new Map(held);
        return rest.delete(id) ? rest : held;
      }),
    [],
  );
  const registry = useMemo(
    () => ({ register, unregister, snapshot: () => Array.from(readers.values(), (readSlot) => readSlot()), isEmpty: readers.size === 0 }),
    [register, unregister, readers],
  );
  return <RegistryContext value={registry}>{children}</RegistryContext>;
}

/** Offers the section's newest reload while the section is shown; outside a provider it does nothing. */
export function useScreenRefreshSlot(slot: ScreenRefreshSlot): void {
  const latest = useLatest(slot);
  const registry = use(RegistryContext);
  const register = registry?.register;
  const unregister = registry?.unregister;
  useEffect(() => {
    if (!register || !unregister) return;
    lastSlotId += 1;
    const id = lastSlotId;
    register(id, () => latest.current);
    return () => unregister(id);
  }, [register, unregister, latest]);
}

export type ScreenRefreshState = {
  /** Whether any section has something to reload. */
  active: boolean;
  refreshing: boolean;
  onRefresh: () => Promise<void>;
};

/** Drives the pull-to-refresh of the nearest provider: one pull reloads every section. */
export function useScreenRefreshState(): ScreenRefreshState {
  const registry = use(RegistryContext);
  const [refreshing, setRefreshing] = useState(false);
  const onRefresh = useCallback(async () => {
    const slots = registry?.snapshot() ?? [];
    if (slots.length === 0) return;
    setRefreshing(true);
    await runRefreshTasks(slots.map((slot) => () => slot.reload()));
    setRefreshing(false);
  }, [registry]);
  return { active: registry !== null && !registry.isEmpty, refreshing, onRefresh };
}

/** The pull-to-refresh of a screen with one task of its own. `onRefresh` stays the same and runs the newest task. */
export function usePullToRefresh(task: RefreshTask): { refreshing: boolean; onRefresh: () => Promise<void> } {
  const latest = useLatest(task);
  const [refreshing, setRefreshing] = useState(false);
  const onRefresh = useCallback(async () => {
    setRefreshing(true);
    await runRefreshTasks([() => latest.current()]);
    setRefreshing(false);
  }, [latest]);
  return { refreshing, onRefresh };
}
