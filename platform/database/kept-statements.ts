const MOST_KEPT = 100;

/** The prepared statements of one connection by their text, so that a repeated statement is parsed once. */
export class KeptStatements<Statement> {
  private readonly statements = new Map<string, Statement>();

  constructor(private readonly finalize: (statement: Statement) => Promise<unknown>) {}

  get(sql: string): Statement | undefined {
    return this.statements.get(sql);
  }

  /** Keeps the statement and gives up the one that was kept first when there are too many. */
  async keep(sql: string, statement: Statement): Promise<void> {
    this.statements.set(sql, statement);
    const [oldest] = this.statements.keys();
    if (this.statements.size > MOST_KEPT && oldest !== undefined) await this.giveUp(oldest);
  }

  async giveUpAll(): Promise<void> {
    for (const sql of [...this.statements.keys()]) await this.giveUp(sql);
  }

  private async giveUp(sql: string): Promise<void> {
    const statement = this.statements.get(sql) as Statement;
    this.statements.delete(sql);
    await this.finalize(statement);
  }
}

/** Key statements hold a secret and schema statements run once: neither is worth keeping. */
export function isWorthKeeping(sql: string): boolean {
  return !/^\s*(PRAGMA|CREATE|DROP|ALTER)\b/i.test(sql);
}
