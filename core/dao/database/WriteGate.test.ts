/*
 * Holds the database with a second connection, as another process would, and sends writes through
 * the gate meanwhile. Each test starts with that lock taken and decides whether to release it, so
 * the order, the reports of waiting and the refusal can be seen apart.
 */
import { setTimeout } from 'node:timers/promises';
import Sqlite, { type Database } from 'better-sqlite3';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { useTestDatabase } from '../testDatabase';
import { WriteGate } from './WriteGate';

const manager = useTestDatabase();
let other: Database;
beforeEach(() => {
  other = new Sqlite(manager.getDatabase().name);
  other.exec('BEGIN IMMEDIATE');
});
afterEach(() => other.close());

const add = (title: string) =>
  manager.getDatabase().prepare('INSERT INTO notes (title) VALUES (?)').run(title);
const readTitles = () => manager.getDatabase().prepare('SELECT title FROM notes').pluck().all();

it('keeps writes in their order until another process lets go, and blocks nobody meanwhile', async () => {
  const gate = new WriteGate(() => manager.getDatabase());
  const writes = ['a', 'b'].map((title) => gate.pass(() => add(title)));
  // Long enough for the gate to look about twice, at 50 ms each, and find the database held.
  await setTimeout(120);
  expect(readTitles()).toEqual([]);
  other.exec('ROLLBACK');
  // It came last, though the way would be free.
  writes.push(gate.pass(() => add('c')));
  await Promise.all(writes);
  expect(readTitles()).toEqual(['a', 'b', 'c']);
  // With nobody waiting and the lock free, `pass()` returns the plain answer, not a promise.
  expect(gate.pass(() => 'at once')).toBe('at once');
});

it('tells of a wait that the user watches once it is long, and of its end', async () => {
  const gate = new WriteGate(() => manager.getDatabase());
  const told: boolean[] = [];
  gate.onLongWait = (isWaiting) => told.push(isWaiting);
  const unseen = gate.pass(() => add('a'));
  // Past the 1000 ms that count as long, yet this write isn't watched, so nothing is told.
  await setTimeout(1200);
  expect(told).toEqual([]);
  const watched = gate.pass(() => add('b'), { isWatched: true });
  await expect.poll(() => told, { timeout: 5000 }).toEqual([true]);
  other.exec('ROLLBACK');
  await Promise.all([unseen, watched]);
  await expect.poll(() => told).toEqual([true, false]);
});

it('lets a write be refused at once when nobody lets go', async () => {
  const gate = new WriteGate(() => manager.getDatabase(), 100);
  const before = performance.now();
  await expect(gate.pass(() => add('a'))).rejects.toThrow('locked');
  // After its 100 ms of patience the write runs with a busy timeout of 0. Had it kept the usual
  // 5000 ms, SQLite would have blocked the thread beyond this limit.
  expect(performance.now() - before).toBeLessThan(4000);
  expect(manager.getDatabase().pragma('busy_timeout', { simple: true })).toBe(5000);
});
