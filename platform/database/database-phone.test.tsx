/*
 * Runs the shared database rules on the phones' form of the driver, with fixtures in place of the
 * native SQLite and file modules.
 */
import * as database from "./database";
import { databaseSuite } from "./database-suite";

jest.mock("expo", () => ({ ...jest.requireActual("expo"), requireNativeModule: () => require("./phone-sqlite.fixture").phoneSqlite }));
jest.mock("expo-file-system", () => require("./phone-sqlite.fixture").phoneFiles);

// Every rule leaves the file behind, closed.
afterEach(() => database.deleteDriverDb("suite-gym.db").catch(() => undefined));

test.each(databaseSuite)("$rule", ({ check }) => check(database));
