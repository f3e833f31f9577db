export type SqlValue = string | number | null | Uint8Array;

export type SqlRow = Record<string, SqlValue>;

/**
 * One open database file. Statements run in the order in which they are issued; the prepared form of a repeated
 * statement is kept, so the same text with other parameters costs no parsing.
 */
export type DriverDb = {
  exec: (sql: string, params?: readonly SqlValue[]) => Promise<void>;
  queryFirst: <Row = SqlRow>(sql: string, params?: readonly SqlValue[]) => Promise<Row | null>;
  queryAll: <Row = SqlRow>(sql: string, params?: readonly SqlValue[]) => Promise<Row[]>;
  /** Begins, runs the work and commits, or rolls back and passes the work's failure on. */
  transaction: <Result>(work: () => Promise<Result>) => Promise<Result>;
  close: () => Promise<void>;
  /** True once a browser has closed the storage below it: then it can only be closed, and opened again. */
  isLost?: () => boolean;
};
