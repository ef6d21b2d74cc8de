import { readFileSync } from 'node:fs';
import path from 'node:path';
import { isRecord } from '../../../../../common/isRecord';
import { writeFileAtomicSync } from '../../../../utils/files/atomicFile';
import type { ListedTodo } from '../../records';
import { STATE_FILES } from '../../stateFiles';
import { calculateTodosHash } from '../../utils/hash';
import type { Pass } from '../Pass';
import type { Entries } from '../planning/tasks';

// Deleted todos are part of a list's fingerprint, but devices never hold the same ones: the deletion of an unknown todo
// creates nothing, and each empties its trash by itself. Lists that differ only in those would be sent to and fro for ever.

/** After the server's list was applied here. */
export function rememberAlikeTodos(pass: Pass, remote: readonly ListedTodo[]): void {
  const local = [...pass.storage.getAllTodos().values()];
  if (hashOfLive(local) !== hashOfLive(remote)) return;
  const pair = { local: calculateTodosHash(local), remote: calculateTodosHash(remote) };
  if (pair.local !== pair.remote) writeFileAtomicSync(fileOf(pass), JSON.stringify(pair));
}

/** The entries of the todo list for the decision alone: the local list reads as the remote one that it is alike to. */
export function readAsAlike(pass: Pass, entries: Entries): Entries {
  const { localEntry, remoteEntry, cachedEntry } = entries;
  if (!localEntry || localEntry.h === remoteEntry?.h) return entries;
  const pair = readPair(pass);
  const alike = [remoteEntry, cachedEntry].find((entry) => entry && entry.h === pair.remote);
  return alike && pair.local === localEntry.h
    ? { ...entries, localEntry: { ...localEntry, h: alike.h } }
    : entries;
}

function readPair(pass: Pass): Readonly<Record<string, unknown>> {
  try {
    const pair: unknown = JSON.parse(readFileSync(fileOf(pass), 'utf8'));
    return isRecord(pair) ? pair : {};
  } catch {
    return {}; // At worst the list is sent once more.
  }
}

function hashOfLive(todos: readonly ListedTodo[]): string {
  return calculateTodosHash(todos.filter((todo) => todo.is_deleted !== 1));
}

function fileOf({ userDataPath }: Pass): string {
  return path.join(userDataPath, STATE_FILES.alikeTodos);
}
