import { create } from 'zustand';
import { pickFields, StoredItem } from '../../store/StoredItem';
import { moveEntry } from './railOrder';

interface SidebarOrderFields {
  /** Empty until something is moved: the entries then have their own order. */
  readonly order: readonly string[];
}

interface SidebarOrder extends SidebarOrderFields {
  /** Moves the source before the target, or after it. `ids` are the entries as they are shown. */
  reorder(ids: readonly string[], source: string | null | undefined, target: string, after: boolean): void;
}

const item = new StoredItem({ name: 'zezar-sidebar-order' });

/** The order that the user has given the navigation rail. */
export const useSidebarOrderStore = create<SidebarOrder>()((set) => ({
  ...item.layOver<SidebarOrderFields>({ order: [] }),
  reorder: (ids, source, target, after) => {
    if (!source || source === target || !ids.includes(source)) return;
    set(({ order }) => ({ order: moveEntry({ ids, order, source, target, after }) }));
  },
}));

item.follow(useSidebarOrderStore, (state) => pickFields(state, ['order']));
