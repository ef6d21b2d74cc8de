/*
 * Draws the square picture of a store entry, falling back from given children to the entry's icon
 * and then to its initials.
 */
import Avatar from '@mui/material/Avatar';
import type { ReactNode } from 'react';
import { pluginDisplayName, type StoreEntry } from './storeEntries';

interface EntryAvatarProps {
  readonly entry: StoreEntry;
  /** In px. */
  readonly size: number;
  /** Takes the place of the entry's picture and its initials. */
  readonly children?: ReactNode;
}

export function EntryAvatar({ entry, size, children }: EntryAvatarProps) {
  // An empty icon also becomes undefined, so the initials take over.
  const picture = children ? undefined : entry.icon || undefined;
  // Spreading splits by code points, so an emoji made of a surrogate pair isn't cut in half. "my
  // tool" gives "MY", and a blank name "P".
  const initials = [...pluginDisplayName(entry).trim()].slice(0, 2).join('').toUpperCase() || 'P';
  const colors =
    children || picture
      ? { backgroundColor: 'action.hover', color: 'text.secondary' }
      : { backgroundColor: 'primary.main', color: 'primary.contrastText' };
  return (
    <Avatar
      aria-hidden
      alt=""
      src={picture}
      sx={{ ...colors, width: size, height: size, borderRadius: '12px' }}
    >
      {children || initials}
    </Avatar>
  );
}
