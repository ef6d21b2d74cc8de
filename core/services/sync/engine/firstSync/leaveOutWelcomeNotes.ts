import type { SyncManifest } from '../../../../../common/types/sync/sync';
import { isUntouchedWelcomeNote } from '../../../welcomeNotes';
import { entryOf, noteEntries } from '../manifest/manifest';
import { isOn, type Pass } from '../Pass';

/**
 * The program greets each new computer with the same notes. One that joins others would give theirs a second set, so its
 * own go into the trash.
 */
export function leaveOutWelcomeNotes(pass: Pass, remote: SyncManifest): void {
  const { storage, events, cache } = pass;
  const isJoining = !cache.isThere() && noteEntries(remote).some(([, { d }]) => d === 0);
  if (!isJoining || !isOn(pass, 'notes')) return;
  for (const note of storage.getAllNotes(false).values()) {
    if (!isUntouchedWelcomeNote(note) || entryOf(remote, note.id)) continue;
    storage.softDeleteNote(note.id);
    events.emit('localDataChanged', { kind: 'note', syncId: note.id });
  }
}
