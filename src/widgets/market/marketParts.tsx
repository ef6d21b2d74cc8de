/*
 * Small parts for showing store entries: a card preset, an avatar, a help section and a hook that
 * remembers whose details are open. The hook stores only an id and a flag and looks the entry up
 * in the caller's current list at each render, so open details follow changes of the list.
 */
import { useState } from 'react';
import { WidgetIconByName } from '../../icons/widgetIconNames';
import { DrawerSection } from '../../ui/storeCards/DrawerSection';
import { HelpText } from '../HelpText';

/** A widget's card shows less than a plugin's. */
export const PLAIN_CARD = { statusChip: null, detailLabel: null, hideCategories: true } as const;

export function WidgetAvatar({ icon }: { readonly icon: string }) {
  return <WidgetIconByName icon={icon} color="primary" sx={{ fontSize: '26px' }} />;
}

export function HelpSection({ text }: { readonly text: string }) {
  return (
    <DrawerSection title="使用说明">
      <HelpText text={text} />
    </DrawerSection>
  );
}

/** Whose details are open. The entry stays while the drawer slides away. */
export function useDetails<Entry extends { readonly id: string }>(entries: readonly Entry[]) {
  const [{ id, isOpen }, setSelection] = useState({ id: '', isOpen: false });
  // An id that has left the list, or the initial one that matches nothing, gives undefined, and
  // `open` is then false whatever the flag says.
  const entry = entries.find((entry) => entry.id === id);
  return {
    entry,
    open: isOpen && entry !== undefined,
    select: (id: string) => setSelection({ id, isOpen: true }),
    // Only the flag changes. Clearing the id as well would make `entry` undefined at once.
    close: () => setSelection({ id, isOpen: false }),
  };
}
