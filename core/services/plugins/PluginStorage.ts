import { existsSync, readFileSync, rmSync } from 'node:fs';
import { errorMessage } from '../../../common/errorMessage';
import { fieldsOf } from '../../../common/isRecord';
import type { PluginStorageDAO } from '../../dao/PluginStorageDAO';
import { writeFileAtomicSync } from '../../utils/files/atomicFile';
import { jsonOrNothing } from '../../utils/jsonOrNothing';

/**
 * One plugin's keys and values: rows in the database, or a file while the database fails. What stands in the file is
 * newer than the rows, and moves in at the next chance. Nothing here waits, so requests apply in their order.
 */
export class PluginStorage {
  constructor(
    private readonly pluginId: string,
    private readonly rows: PluginStorageDAO,
    private readonly file: string,
  ) {}

  getItem(key: string): unknown {
    try {
      this.moveFileIn();
      return this.readRow(key);
    } catch (error) {
      console.error(`[PluginManager] 从数据库读取插件存储失败 (${this.pluginId}):`, errorMessage(error));
    }
    try {
      // A database that takes no writes may still be read.
      const waiting = this.readFile();
      return waiting.has(key) ? waiting.get(key) : this.readRow(key);
    } catch (error) {
      console.error(`[PluginManager] 读取插件存储失败 (${this.pluginId}):`, errorMessage(error));
      return null;
    }
  }

  setItem(key: string, value: unknown): void {
    const text = JSON.stringify(value) ?? 'null';
    this.change(key, value ?? null, () => this.rows.set(this.pluginId, key, text));
  }

  /** In the file the key stands as null, which reads like no value and hides the row. */
  removeItem(key: string): void {
    this.change(key, null, () => this.rows.remove(this.pluginId, key));
  }

  /** Fails with the database: its rows would come back. */
  clear(): void {
    this.rows.clear(this.pluginId);
    rmSync(this.file, { force: true });
  }

  private change(key: string, value: unknown, changeRow: () => void): void {
    try {
      this.moveFileIn();
      changeRow();
    } catch (error) {
      console.error(`[PluginManager] 保存到数据库失败 (${this.pluginId}):`, errorMessage(error));
      const items = Object.fromEntries(this.readFile().set(key, value));
      writeFileAtomicSync(this.file, JSON.stringify(items, null, 2));
    }
  }

  private readRow(key: string): unknown {
    const text = this.rows.get(this.pluginId, key);
    const value = text === null ? null : jsonOrNothing(text);
    return value === undefined ? text : value;
  }

  private moveFileIn(): void {
    if (!existsSync(this.file)) return;
    const texts = [...this.readFile()].map(([key, value]) => [key, JSON.stringify(value)] as const);
    this.rows.setAll(this.pluginId, texts);
    rmSync(this.file, { force: true });
    if (texts.length > 0) console.log(`[PluginManager] 已将 ${this.pluginId} 存储迁移到数据库`);
  }

  private readFile(): Map<string, unknown> {
    if (!existsSync(this.file)) return new Map();
    const items = jsonOrNothing(readFileSync(this.file, 'utf8'));
    if (items === undefined) {
      console.warn(`[PluginManager] 插件存储文件损坏 (${this.pluginId})，将重置`);
      rmSync(this.file, { force: true });
    }
    return new Map(Object.entries(fieldsOf(items)));
  }
}
