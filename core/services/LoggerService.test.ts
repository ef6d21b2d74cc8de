/*
 * Runs the log against real files. Each test gets a temporary folder, a recording shell rooted
 * there and a new logger with a muted console. The shell must be installed before the logger is
 * constructed, because the logger fixes and creates its folder at that moment.
 */
import { mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { installShell } from '../shell';
import { createRecordingShell } from '../shell/recording/RecordingShell';
import { LoggerService } from './LoggerService';

let folder: string;
let log: LoggerService;
const read = (name = 'app.log') => readFileSync(path.join(folder, 'logs', name), 'utf8');

beforeEach(() => {
  folder = mkdtempSync(path.join(tmpdir(), 'zezar-log-'));
  installShell(createRecordingShell(folder).shell);
  log = new LoggerService();
  for (const level of ['log', 'warn', 'error'] as const)
    vi.spyOn(console, level).mockImplementation(() => {});
});
afterEach(() => {
  vi.restoreAllMocks();
  installShell();
  rmSync(folder, { recursive: true });
});

it('writes one line for each entry of its level', () => {
  const circle: Record<string, unknown> = {};
  circle.self = circle;
  log.debug('AI', 'unheard');
  // The detail 0 is falsy, so the line ends after the message.
  log.info('Main', 'ready', 0);
  log.warn('AI', 'slow', { seconds: 3 });
  log.error('AI', 'round', circle);
  log.setLevel('error');
  // An unknown name leaves the level at 'error', so the next warning is dropped.
  log.setLevel('verbose');
  log.warn('AI', 'unheard');
  const lines = read().replaceAll(/\[\d{4}-[^\]]+Z\] /g, '');
  expect(lines).toBe(
    '[INFO] [Main] ready\n[WARN] [AI] slow {"seconds":3}\n[ERROR] [AI] round [object Object]\n',
  );
  expect(console.error).toHaveBeenCalledTimes(1);
});

it('lets four files take turns', () => {
  for (const name of ['app.log.1', 'app.log.2', 'app.log.3']) {
    writeFileSync(path.join(folder, 'logs', name), name);
  }
  // Exactly the limit: rotation is skipped only below it, so this file moves on before the new
  // line is written.
  writeFileSync(path.join(folder, 'logs', 'app.log'), Buffer.alloc(5_242_880));
  log.info('Main', 'new');
  expect(readdirSync(path.join(folder, 'logs')).sort()).toEqual([
    'app.log',
    'app.log.1',
    'app.log.2',
    'app.log.3',
  ]);
  expect(read()).toMatch(/^\[.+\] \[INFO\] \[Main\] new\n$/);
  // The older files held their own names, so the contents show the shift by one place.
  expect([read('app.log.1').length, read('app.log.2'), read('app.log.3')]).toEqual([
    5_242_880,
    'app.log.1',
    'app.log.2',
  ]);
});

it('does not fail where it cannot write', () => {
  // Only the constructor makes the folder, so the append now fails.
  rmSync(path.join(folder, 'logs'), { recursive: true });
  expect(() => log.info('Main', 'lost')).not.toThrow();
});
