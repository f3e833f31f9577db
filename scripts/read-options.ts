import { type ParseArgsOptionsConfig, parseArgs } from "node:util";

/** The options that a command was started with; `numbers` names those that take one. A mistake in them ends it with a sentence. */
export function readOptions<const Options extends ParseArgsOptionsConfig>(options: Options, numbers: readonly (keyof Options & string)[]) {
  try {
    const { values } = parseArgs({ options });
    for (const name of numbers) {
      const value = (values as Record<string, unknown>)[name];
      if (value !== undefined && !/^\d+$/.test(String(value))) throw new Error(`--${name} takes a whole number, not "${value}"`);
    }
    return values;
  } catch (error) {
    const known = Object.keys(options).map((name) => `--${name}`);
    console.error(`${(error as Error).message}. The options are ${known.join(", ")}.`);
    process.exit(1);
  }
}
