import type { StoreApi } from 'zustand';
import { isRecord } from '../../common/isRecord';
import { readStored } from '../utils/pageStorage';

export type StoredFields = Readonly<Record<string, unknown>>;

interface StoredForm {
  /** The key in local storage. */
  readonly name: string;
  readonly version?: number;
  /** Brings the fields of an older version up to date. An item without a version has version 0. */
  readonly migrate?: (fields: StoredFields, version: number) => StoredFields;
  /** Puts the item into local storage in a way of its own. */
  readonly store?: (name: string, item: string) => void;
}

interface FollowedStore {
  /** Takes over what other windows have stored since. */
  reload(): void;
  /** Stores every field as it is in this window. */
  save(): void;
}

/**
 * What of a store outlives the page. All windows share the item, so each writes only the fields that it changed itself
 * and leaves the others as they are stored now.
 */
export class StoredItem {
  constructor(private readonly form: StoredForm) {}

  /** The fields in their present form; nothing when there is no item that can be read. */
  read(): StoredFields | undefined {
    const { item, version } = this.readItem();
    const { migrate } = this.form;
    return item && migrate && version < this.version ? migrate(item, version) : item;
  }

  isUpToDate(): boolean {
    const { item, version } = this.readItem();
    return item !== undefined && version >= this.version;
  }

  /** The state with the stored fields in place of its own. A field of another kind than the state's is damaged. */
  layOver<State extends object>(state: State): State {
    const fields = Object.entries(this.read() ?? {});
    const sound = fields.filter(([name, value]) => isSameKind(value, Reflect.get(state, name)));
    return Object.assign({}, state, Object.fromEntries(sound));
  }

  /** Stores from now on what changes of the selected fields. */
  follow<State extends object>(
    store: StoreApi<State>,
    select: (state: State) => StoredFields,
  ): FollowedStore {
    let known = select(store.getState());
    store.subscribe((state) => {
      const fields = select(state);
      const changed = Object.keys(fields).filter((name) => fields[name] !== known[name]);
      known = fields;
      if (changed.length > 0) this.write(fields, changed);
    });
    return {
      reload: () => {
        const state = this.layOver(store.getState());
        known = select(state); // What comes from the item needn't go back to it.
        store.setState(state);
      },
      save: () => this.write(known, Object.keys(known)),
    };
  }

  /** For a store that has laid its change over what is stored itself. */
  store(fields: StoredFields): void {
    this.write(fields, Object.keys(fields));
  }

  private write(fields: StoredFields, changed: readonly string[]): void {
    const others = Object.entries(this.read() ?? {}).filter(
      ([name]) => Object.hasOwn(fields, name) && !changed.includes(name),
    );
    const state = { ...fields, ...Object.fromEntries(others) };
    const { name, store = (key, item) => localStorage.setItem(key, item) } = this.form;
    try {
      store(name, JSON.stringify({ state, version: this.version }));
    } catch (error) {
      console.warn(`[store] ${name} 无法保存:`, error);
    }
  }

  private get version(): number {
    return this.form.version ?? 0;
  }

  private readItem(): { readonly item?: StoredFields; readonly version: number } {
    const stored = readStored(this.form.name);
    if (!isRecord(stored) || !isRecord(stored.state)) return { version: 0 };
    return { item: stored.state, version: typeof stored.version === 'number' ? stored.version : 0 };
  }
}

/** For selecting the fields that are stored. */
export function pickFields<State extends object>(
  state: State,
  names: readonly (keyof State)[],
): StoredFields {
  return Object.fromEntries(names.map((name) => [name, state[name]]));
}

/** Fields that are empty or unknown so far can hold anything. */
function isSameKind(value: unknown, present: unknown): boolean {
  if (present === undefined || present === null) return true;
  return value !== null && typeof value === typeof present && Array.isArray(value) === Array.isArray(present);
}
