/** What one side wrote, so that a faster side cannot win by writing less. */
export type Written = { rows: number; checksum: string };

export type Sample = {
  /** Time in milliseconds, a size in bytes, or a number of requests. */
  value: number;
  written?: Written;
};

/** One measurement: the application's side against a reference, both within one run. */
export type BenchRow = {
  name: string;
  /** What stands against what, for the printed table. */
  compares: string;
  unit: "ms" | "bytes" | "requests";
  /** The largest ratio of ours to the reference that passes. */
  limit: number;
  /** Sizes do not vary, so one round is enough for them. */
  rounds?: number;
  prepare?: () => Promise<void>;
  ours: () => Promise<Sample>;
  reference: () => Promise<Sample>;
  finish?: () => Promise<void>;
};
