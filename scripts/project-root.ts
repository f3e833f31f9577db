/*
 * Gives the folder above this one, wherever a command is started.
 */
import { dirname } from "node:path";

export const PROJECT_ROOT = dirname(__dirname);
