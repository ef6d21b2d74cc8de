import { existsSync, readFileSync, renameSync } from 'node:fs';
import { errorMessage } from '../../../../common/errorMessage';
import { isRecord } from '../../../../common/isRecord';
import { writeFileAtomicSync } from '../../../utils/files/atomicFile';
import type { StoredTarget } from './storedTarget';

/** The targets and their file, which is read once. */
export class TargetList {
  private targets: readonly StoredTarget[];

  constructor(private readonly file: string) {
    this.targets = load(file);
  }

  get all(): readonly StoredTarget[] {
    return this.targets;
  }

  find(id: string | undefined): StoredTarget | undefined {
    return this.targets.find((target) => target.id === id);
  }

  /** At the end, also when it was in the list before. */
  append(target: StoredTarget): void {
    this.save([...this.without(target.id), target]);
  }

  update(id: string, changes: Partial<StoredTarget>): void {
    this.save(this.targets.map((target) => (target.id === id ? { ...target, ...changes } : target)));
  }

  remove(id: string): void {
    this.save(this.without(id));
  }

  private without(id: string): readonly StoredTarget[] {
    return this.targets.filter((target) => target.id !== id);
  }

  /** The file first: what could not be written is not in force. */
  private save(targets: readonly StoredTarget[]): void {
    writeFileAtomicSync(this.file, JSON.stringify(targets, null, 2), { mode: 0o600 });
    this.targets = targets;
  }
}

/** A damaged file is set aside, and never keeps the program from starting. */
function load(file: string): readonly StoredTarget[] {
  if (!existsSync(file)) return [];
  try {
    const stored: unknown = JSON.parse(readFileSync(file, 'utf8'));
    if (Array.isArray(stored) && stored.every(isTarget)) return stored;
    throw new Error('内容不是网盘列表');
  } catch (error) {
    console.error('[CloudBackup] 读取备份网盘失败:', errorMessage(error));
    setAside(file);
    return [];
  }
}

function isTarget(value: unknown): value is StoredTarget {
  const texts = ['id', 'name', 'baseUrl', 'rootPath', 'username', 'password'];
  return isRecord(value) && texts.every((field) => typeof value[field] === 'string');
}

function setAside(file: string): void {
  try {
    renameSync(file, `${file}.corrupt.${Date.now()}`);
  } catch (error) {
    console.error('[CloudBackup] 无法移开损坏的网盘列表:', errorMessage(error));
  }
}
