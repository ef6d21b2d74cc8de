/** Writes a line to the start-up log, which users send when the program does not open. */
export type Log = (...args: unknown[]) => void;
