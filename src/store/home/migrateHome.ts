/*
 * Brings the stored fields of an earlier home page up to date step by step. A step runs only for
 * versions before it, so a card that the user has removed since doesn't come back.
 */
import type { StoredFields } from '../StoredItem';
import { defaultHomeCards } from './homeCards';

/** Gives an earlier home page the cards that came later, where they belong. */
export function migrateHome(stored: StoredFields, version: number): StoredFields {
  const { openOnStartup, ...fields } = stored;
  // A copy, because the steps below change the list in place.
  const cards = [...(Array.isArray(stored.cards) ? stored.cards : defaultHomeCards())];
  if (version < 1) addAfterToday(cards, 'recent-notes');
  if (version < 2) {
    if (!cards.includes('quick-note')) cards.unshift('quick-note');
    addAfterToday(cards, 'upcoming');
  }
  return { ...fields, cards, startupView: openOnStartup === true ? 'profile' : 'notes' };
}

function addAfterToday(cards: unknown[], card: string): void {
  if (cards.includes(card)) return;
  const today = cards.indexOf('todo-today');
  cards.splice(today === -1 ? cards.length : today + 1, 0, card);
}
