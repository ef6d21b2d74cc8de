import { rmSync } from 'node:fs';

/** Stands beside a database while a process writes it anew, for all who have the file open. */
export const getRewriteMark = (file: string) => `${file}-rewrite`;

/** For whoever is about to write: a rewrite would hold him up for many seconds, and can be done another time. */
export function endRewrite(file: string): void {
  rmSync(getRewriteMark(file), { force: true });
}
