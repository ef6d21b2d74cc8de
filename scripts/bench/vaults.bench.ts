import { mkdtempSync, readdirSync, writeFileSync } from 'node:fs';
import { readFile } from 'node:fs/promises';
import os from 'node:os';
import path from 'node:path';
import { ChangeLogDAO } from '../../core/dao/ChangeLogDAO';
import { DatabaseManager } from '../../core/dao/DatabaseManager';
import { NoteDAO } from '../../core/dao/NoteDAO';
import { NoteService } from '../../core/services/notes/NoteService';
import { ObsidianExporter } from '../../core/services/transfer/exporters/ObsidianExporter';
import { ObsidianImporter } from '../../core/services/transfer/importers/ObsidianImporter';
import { installShell } from '../../core/shell';
import { createRecordingShell } from '../../core/shell/recording/RecordingShell';
import { cleanUpOnce, removeFolder } from '../../tests/support/cleanUp';
import { compare } from './support/compare';

const FILES = 1000;
const TEXT = '## 会议\n\nWe discussed [[the plan]] for `the editor`. 下周完成设计。\n\n'.repeat(25);

compare(`Importing a vault of ${FILES} notes`, {
  unit: 'ms of processor time',
  rounds: 3,
  prepare: async () => {
    const vault = makeFolder();
    for (let number = 0; number < FILES; number++) {
      writeFileSync(path.join(vault, `${number}.md`), `---\ntags: [work]\n---\n${TEXT}`);
    }
    const [ours, bare] = [await openNotes(0), await openNotes(0)];
    const createBare = async () => {
      for (const name of readdirSync(vault)) {
        await bare.createNote({
          title: name,
          tags: ['work'],
          content: await readFile(path.join(vault, name), 'utf8'),
        });
      }
    };
    return {
      program: {
        name: 'import',
        measure: () => time(() => new ObsidianImporter(ours).import({ folderPath: vault })),
      },
      baseline: { name: 'reading and creating', measure: () => time(createBare) },
    };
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
      notes.createInTransaction({ title: 'Plan', content: TEXT }, { skipChangeLog: true });
    }
  })();
  return new NoteService(manager);
}
