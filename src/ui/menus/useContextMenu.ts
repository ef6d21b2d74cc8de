import { useMemo, useState } from 'react';
import type { ContextMenuAnchor } from './AnchoredMenu';
import type { ContextMenuItem, ItemContextMenuProps } from './ItemContextMenu';

type OpenMenu = (anchor: ContextMenuAnchor, items: readonly ContextMenuItem[]) => void;

/** Keeps the items of a menu until it has faded out, whatever has become of what it was opened for. */
export function useContextMenu(): readonly [props: ItemContextMenuProps, open: OpenMenu] {
  const [menu, setMenu] = useState<Pick<ItemContextMenuProps, 'anchor' | 'items'>>({
    anchor: null,
    items: [],
  });
  const { open, onClose } = useMemo(() => {
    const open: OpenMenu = (anchor, items) => setMenu({ anchor, items });
    const onClose = () => setMenu(({ items }) => ({ anchor: null, items }));
    return { open, onClose };
  }, []);
  return [{ ...menu, onClose }, open];
}
