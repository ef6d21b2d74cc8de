/*
 * Builds the import service for a test over a temporary folder, with a recording shell in place of
 * the real one. Tests put files into the folder, call the service, and look at the results through
 * the same notes service and DAOs that it works with. Everything set up here is undone when the
 * test ends.
 */
import { mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { onTestFinished, vi } from 'vitest';
import type { ResultEnvelope } from '../../../common/types/result';
import type { DatabaseManager } from '../../dao/DatabaseManager';
import { SettingDAO } from '../../dao/SettingDAO';
import { TagDAO } from '../../dao/TagDAO';
import { TodoDAO } from '../../dao/TodoDAO';
import { installShell } from '../../shell';
import { createRecordingShell } from '../../shell/recording/RecordingShell';
import { ImageService } from '../images/ImageService';
import { NoteService } from '../notes/NoteService';
import { SettingsService } from '../settings/SettingsService';
import { TagService } from '../tags/TagService';
import { TodoService } from '../todos/TodoService';
import { DataImportService } from './DataImportService';

/** The real services over a folder that lasts for one test. The program's own data lies in its "data". */
export function createTestTransfer(manager: DatabaseManager) {
  const folder = mkdtempSync(path.join(tmpdir(), 'zezar-transfer-'));
  const at = (name: string) => path.join(folder, name);
  const { shell, dialogs } = createRecordingShell(at('data'));
  installShell(shell);
  for (const level of ['log', 'error'] as const) vi.spyOn(console, level).mockImplementation(() => {});
  // Vitest accepts this only while a test runs, so the helper has to be called from inside one. It
  // is registered before the services are built, so the folder goes even when one of them throws.
  onTestFinished(() => {
    vi.restoreAllMocks();
    installShell();
    rmSync(folder, { recursive: true, force: true });
  });

  const notes = new NoteService(manager);
  const settings = new SettingDAO(manager);
  const todos = new TodoDAO(manager);
  const todoService = new TodoService(todos, new TagService(new TagDAO(manager)));
  return {
    service: new DataImportService(notes, new SettingsService(settings), new ImageService(), todoService),
    notes,
    settings,
    todos,
    dialogs,
    at,
    read: (name: string) => readFileSync(at(name), 'utf8'),
    write(files: Readonly<Record<string, string | Uint8Array>>): void {
      for (const [name, content] of Object.entries(files)) {
        // Makes the parent folders first, so a name such as "vault/a/b.md" works at once.
        mkdirSync(path.dirname(at(name)), { recursive: true });
        writeFileSync(at(name), content);
      }
    },
    /** Oldest first. */
    allNotes: () => notes.noteDAO.findAll({ limit: 1e6 }).notes.toSorted((a, b) => a.id - b.id),
  };
}

export function dataOf<Data>(answer: ResultEnvelope<Data>): Data {
  // The whole answer goes into the error, so a failed test shows why. A success without data fails
  // too.
  if (!answer.success || answer.data === undefined) throw new Error(JSON.stringify(answer));
  return answer.data;
}
