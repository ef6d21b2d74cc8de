import { isRecord } from '../../../common/isRecord';
import type { SettingDAO } from '../../dao/SettingDAO';
import { readText } from './storedSettings';

const KEY_PREFIX = 'todo_';

/** Which item of a calendar stands for which todo. Todos go by their rows, so it holds on this device only. */
export class SyncMappings {
  private readonly itemIds = new Map<number, string>();
  /** The way back, made when it is needed. Of several todos for one item, the first counts. */
  private todoIds?: Map<string, number>;

  constructor(
    private readonly settings: SettingDAO,
    private readonly settingKey: string,
    private readonly logTag: string,
  ) {
    this.load();
  }

  get size(): number {
    return this.itemIds.size;
  }

  entries(): (readonly [todoId: number, itemId: string])[] {
    return [...this.itemIds];
  }

  itemOf(todoId: number): string | undefined {
    return this.itemIds.get(todoId);
  }

  todoOf(itemId: string): number | undefined {
    this.todoIds ??= new Map([...this.itemIds].reverse().map(([todo, item]) => [item, todo]));
    return this.todoIds.get(itemId);
  }

  /** For a todo that has no item yet. */
  add(todoId: number, itemId: string): void {
    this.itemIds.set(todoId, itemId);
    if (!this.todoIds?.has(itemId)) this.todoIds?.set(itemId, todoId);
  }

  remove(todoId: number): void {
    this.itemIds.delete(todoId);
    this.todoIds = undefined;
  }

  save(): void {
    try {
      const stored = Object.fromEntries(this.entries().map(([todo, item]) => [KEY_PREFIX + todo, item]));
      this.settings.set(this.settingKey, JSON.stringify(stored));
    } catch (error) {
      console.error(`${this.logTag} 保存同步映射表失败:`, error);
    }
  }

  /** Goes back to what is stored. */
  load(): void {
    this.itemIds.clear();
    this.todoIds = undefined;
    try {
      const stored: unknown = JSON.parse(readText(this.settings, this.settingKey) || '{}');
      for (const [key, item] of Object.entries(isRecord(stored) ? stored : {})) {
        if (key.startsWith(KEY_PREFIX) && typeof item === 'string') {
          this.add(Number(key.slice(KEY_PREFIX.length)), item);
        }
      }
    } catch (error) {
      console.error(`${this.logTag} 加载同步映射表失败:`, error);
    }
  }
}
