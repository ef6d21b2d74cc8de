import { readFile } from 'node:fs/promises';
import { fieldsOf } from '../../../../common/isRecord';
import { Turns } from '../../../../common/Turns';
import type { PluginManifest, PluginSnapshot } from '../../../../common/types/plugins/plugin';
import { errorCode } from '../../../utils/codedError';
import { writeFileAtomic } from '../../../utils/files/atomicFile';
import { normalizePermissions } from './permissions';

const STATE_VERSION = 1;

/** What the user has decided about a plugin, and how it is doing. */
export type PluginState = {
  -readonly [Field in Exclude<keyof PluginSnapshot, 'id' | 'manifest' | 'commands'>]: PluginSnapshot[Field];
};

export function createDefaultState({ version, permissions }: PluginManifest, enabled: boolean): PluginState {
  const installedAt = new Date().toISOString();
  return {
    enabled,
    installedVersion: version,
    installedAt,
    permissions,
    lastError: null,
    runtimeStatus: 'stopped',
  };
}

/** The states of all plugins from one start to the next. */
export class StateFile {
  private readonly writes = new Turns();

  constructor(private readonly file: string) {}

  /** None when the file can't be read, or is of another version. */
  async read(): Promise<Map<string, PluginState>> {
    try {
      const { version, plugins } = fieldsOf(JSON.parse(await readFile(this.file, 'utf8')));
      const entries = version === STATE_VERSION ? Object.entries(fieldsOf(plugins)) : [];
      return new Map(entries.map(([id, stored]) => [id, readState(stored)]));
    } catch (error) {
      if (errorCode(error) !== 'ENOENT') console.error('[PluginManager] 加载插件状态失败:', error);
      return new Map();
    }
  }

  write(states: readonly (readonly [id: string, state: PluginState])[]): Promise<void> {
    const plugins = Object.fromEntries(states.map(([id, { runtimeStatus: _, ...stored }]) => [id, stored]));
    const text = JSON.stringify({ version: STATE_VERSION, plugins }, null, 2);
    return this.writes.take(this.file, () => writeFileAtomic(this.file, text));
  }
}

function readState(stored: unknown): PluginState {
  const { enabled, installedVersion, installedAt, permissions, lastError } = fieldsOf(stored);
  const textOrNull = (value: unknown) => (typeof value === 'string' && value) || null;
  return {
    enabled: Boolean(enabled),
    installedVersion: textOrNull(installedVersion),
    installedAt: textOrNull(installedAt),
    permissions: normalizePermissions(permissions),
    lastError: textOrNull(lastError),
    runtimeStatus: 'stopped',
  };
}
