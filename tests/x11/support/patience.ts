/** Against hanging only: a busy computer must not make a test fail. */
export const patience = { timeout: 30_000, interval: 20 };
