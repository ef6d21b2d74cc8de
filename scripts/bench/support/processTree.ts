import { readdirSync, readFileSync } from 'node:fs';

/** Linux tells these times in hundredths of a second. */
const TICK_MS = 10;

/** Milliseconds that a process and all below it have spent on the processor, those that have ended too. */
export function readTreeTime(rootId: number): number {
  const processes = readdirSync('/proc').filter(Number).flatMap(readProcess);
  const sumFrom = (id: number): number =>
    processes
      .filter(({ parentId }) => parentId === id)
      .reduce((sum, child) => sum + sumFrom(child.id), processes.find((one) => one.id === id)?.ticks ?? 0);
  return sumFrom(rootId) * TICK_MS;
}

function readProcess(id: string) {
  try {
    // The fields after its name, which may hold anything.
    const fields = readFileSync(`/proc/${id}/stat`, 'utf8')
      .replace(/^.*\) /s, '')
      .split(' ')
      .map(Number);
    const ticks = fields.slice(11, 15).reduce((sum, time) => sum + time);
    return [{ id: Number(id), parentId: fields[1], ticks }];
  } catch {
    return []; // It has just ended.
  }
}
