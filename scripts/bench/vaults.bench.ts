/*
 * Measures importing and exporting notes. An import is timed from inside a running program, either
 * against a bare read and insert of the same files or against a vault a tenth the size; an export
 * is timed in this process, by processor time. Vaults and the notes to export are made while
 * preparing, whereas each import starts a program of its own and each export gets a new folder.
 */
import { mkdtempSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import os from 'node:os';
import path from 'node:path';
import { ChangeLogDAO } from '../../core/dao/ChangeLogDAO';
import { DatabaseManager } from '../../core/dao/DatabaseManager';
import { NoteDAO } from '../../core/dao/NoteDAO';
import { NoteService } from '../../core/services/notes/NoteService';
import { ObsidianExporter } from '../../core/services/transfer/exporters/ObsidianExporter';
import { installShell } from '../../core/shell';
import { createRecordingShell } from '../../core/shell/recording/RecordingShell';
import { cleanUpOnce, removeFolder } from '../../tests/support/cleanUp';
import { startProgram } from '../../tests/support/program';
import { compare } from './support/compare';
import { openEmptyDatabase } from './support/emptyDatabase';

/** 4 KB, in both languages. */
const TEXT = '## 会议\n\nWe discussed [[the plan]] for `the editor`. 下周完成设计。\n\n'.repeat(50);

compare('Importing a vault of 2,000 notes with the window open', {
  unit: 'ms',
  rounds: 3,
  limit: 4,
  prepare: async () => {
    const vault = makeVault(2000);
    return {
      program: { name: 'import', measure: () => measureImport(vault) },
      baseline: { name: 'reading the files and writing the rows', measure: () => measureBareImport(vault) },
    };
  },
});

compare('Importing a vault of 10,000 notes, against 1,000', {
  unit: 'ms',
  rounds: 1,
  limit: 12,
  prepare: async () => {
    // With ten times the files, an import whose cost per note stays level takes about ten times as
    // long.
    const side = (count: number) => {
      const vault = makeVault(count);
      return { name: `${count}`, measure: () => measureImport(vault) };
    };
    return { program: side(10_000), baseline: side(1000) };
  },
});

compare('Exporting 10,000 notes of one title, against 1,000', {
  unit: 'ms of processor time',
  rounds: 1,
  prepare: async () => {
    const side = async (count: number) => {
      const exporter = new ObsidianExporter(await openNotes(count));
      return { name: `${count}`, measure: () => time(() => exporter.export({ exportPath: makeFolder() })) };
    };
    return { program: await side(10_000), baseline: await side(1000) };
  },
});

function makeVault(count: number): string {
  const vault = makeFolder();
  for (let number = 0; number < count; number++) {
    // Three tags out of fifty, which wrap around: file 49 gets tag49, tag0 and tag1. The template
    // joins the array with commas, which makes a YAML list between the brackets.
    const tags = [number, number + 1, number + 2].map((tag) => `tag${tag % 50}`);
    writeFileSync(path.join(vault, `${number}.md`), `---\ntags: [${tags}]\n---\n${TEXT}`);
  }
  return vault;
}

/** By the clock of the page that asks for it. */
async function measureImport(vault: string): Promise<number> {
  const { page, stop } = await startProgram();
  await page.getByRole('listitem').first().waitFor();
  await page.waitForTimeout(5000); // What the program does after its start is no part of it.
  // JSON.stringify makes the path a valid literal, with backslashes and quotes escaped. A refused
  // import throws, so it cannot pass for a quick one.
  const time = await page.evaluate<number>(`(async () => {
    const start = performance.now();
    const answer = await appBridge.invoke('data:import-obsidian-vault', ${JSON.stringify({ folderPath: vault })});
    if (!answer.success) throw new Error(answer.error);
    return performance.now() - start;
  })()`);
  await stop();
  return time;
}

/** The least that it takes: the same rows in the same tables, in one transaction. */
async function measureBareImport(vault: string): Promise<number> {
  const { manager } = await openEmptyDatabase();
  const db = manager.getDatabase();
  const start = performance.now();
  // RETURNING hands back the stored row, its id included, for the change log entry below.
  const insertNote = db.prepare(
    `INSERT INTO notes (sync_id, title, content, tags, category, note_type, created_at, updated_at)
     VALUES (?, ?, ?, ?, 'default', 'markdown', '2025-01-01 00:00:00', '2025-01-01 00:00:00') RETURNING *`,
  );
  const insertChange = db.prepare(
    `INSERT INTO changes (entity_type, entity_id, operation, change_data, device_id, created_at)
     VALUES ('note', ?, 'create', ?, 'bench', '2025-01-01T00:00:00Z')`,
  );
  // One commit for all rows. Listing the folder and reading the files happen inside it and count
  // too.
  db.transaction(() => {
    for (const name of readdirSync(vault)) {
      // File names are unique in a folder, so they serve as sync_id as well as title. The front
      // matter stays unparsed in the content, and the tags are the same for each row.
      const note = insertNote.get(name, name, readFileSync(path.join(vault, name), 'utf8'), 'tag1,tag2,tag3');
      insertChange.run(name, JSON.stringify(note));
    }
  })();
  return performance.now() - start;
}

/**
 * Processor time of the whole process in milliseconds, so waiting for the disk does not count:
 * 1,200,000 µs of user and 300,000 µs of system time give 1500.
 */
async function time(work: () => Promise<unknown>): Promise<number> {
  const start = process.cpuUsage();
  await work();
  const { user, system } = process.cpuUsage(start);
  return (user + system) / 1000;
}

function makeFolder(): string {
  const folder = mkdtempSync(path.join(os.tmpdir(), 'zezar-bench-'));
  cleanUpOnce(() => removeFolder(folder));
  return folder;
}

async function openNotes(count: number): Promise<NoteService> {
  const folder = makeFolder();
  installShell(createRecordingShell(folder).shell);
  const manager = new DatabaseManager();
  cleanUpOnce(async () => manager.close());
  await manager.initialize(path.join(folder, 'zezar.db'));
  const notes = new NoteDAO(manager, new ChangeLogDAO(manager, { getDeviceId: () => 'bench' }));
  manager.transaction(() => {
    for (let number = 0; number < count; number++) {
      // One title for all, so that file names made from it would clash: the last of 10,000 notes
      // has 9,999 namesakes.
      notes.createInTransaction({ title: 'Plan', content: TEXT }, { skipChangeLog: true });
    }
  })();
  return new NoteService(manager);
}
