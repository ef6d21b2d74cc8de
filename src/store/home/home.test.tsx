/*
 * Checks the home page store against what is found in local storage: items of earlier versions,
 * widgets once kept by the widget store, and the rules for moving cards and choosing views. The
 * store is imported anew in each test, since its module reads the item while it loads.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';

beforeEach(() => {
  localStorage.clear();
  // Without this a later import would answer with the store of the test before, and ignore what
  // was stored since.
  vi.resetModules();
});

async function openHome(stored?: object) {
  // Must come before the import, or the store would start without the item.
  if (stored) localStorage.setItem('Zezar-home', JSON.stringify(stored));
  return import('.');
}

function readItem(name: string) {
  return JSON.parse(localStorage.getItem(name) ?? 'null');
}

it('takes over the widgets that the widget store used to keep, before that store writes', async () => {
  localStorage.setItem(
    'Zezar-widgets',
    JSON.stringify({ state: { profileInstanceIds: ['i1', 'i2'], dismissedIntros: ['w1'] }, version: 0 }),
  );
  const { useWidgetStore } = await import('../widgets/useWidgetStore');
  // This first write drops profileInstanceIds, so the home page must have taken the ids over by
  // now. The test never imports the home store itself.
  useWidgetStore.getState().setIntroDismissed('w2', true);
  expect(readItem('Zezar-widgets').state).toEqual({ dismissedIntros: ['w1', 'w2'] });

  const { state, version } = readItem('Zezar-home');
  expect(version).toBe(3);
  expect(state.cards.slice(0, 4)).toEqual(['widget:i1', 'widget:i2', 'quick-note', 'todo-rate']);
  // Two widgets and the eleven default cards.
  expect(state.cards).toHaveLength(13);
});

const OLD_CARDS = ['todo-rate', 'todo-today', 'focus'];
const NEW_CARDS = ['quick-note', 'todo-rate', 'todo-today', 'upcoming', 'recent-notes', 'focus'];

it.each([
  ['without a version', { state: { cards: OLD_CARDS } }, { cards: NEW_CARDS, startupView: 'notes' }],
  ['of version 0', { state: { cards: OLD_CARDS }, version: 0 }, { cards: NEW_CARDS, startupView: 'notes' }],
  [
    'of version 1',
    { state: { cards: ['focus'] }, version: 1 },
    { cards: ['quick-note', 'focus', 'upcoming'] },
  ],
  [
    'of version 2',
    { state: { cards: ['focus'], openOnStartup: true, wide: { focus: true } }, version: 2 },
    { cards: ['focus'], startupView: 'profile', wide: { focus: true } },
  ],
  [
    'of today',
    { state: { cards: ['focus'], startupView: 'last' }, version: 3 },
    { cards: ['focus'], startupView: 'last' },
  ],
])('reads an item %s', async (_which, stored, expected) => {
  const { useHomeStore } = await openHome(stored);
  expect(useHomeStore.getState()).toMatchObject(expected);
  expect(readItem('Zezar-home')).toMatchObject({ state: expected, version: 3 });
  expect(readItem('Zezar-home').state).not.toHaveProperty('openOnStartup');
});

describe('the layout', () => {
  const open = async () => (await openHome({ state: { cards: ['a', 'b', 'c'] }, version: 3 })).useHomeStore;

  // The card ends up directly before the target, also when it comes from further up. An unknown
  // target means the end, and a card that wasn't on the page is inserted.
  it.each([
    ['c', 'a', ['c', 'a', 'b']],
    ['a', 'c', ['b', 'a', 'c']],
    ['a', 'a', ['a', 'b', 'c']],
    ['a', 'gone', ['b', 'c', 'a']],
    ['new', 'b', ['a', 'new', 'b', 'c']],
  ])('puts card %s in front of %s', async (card, target, cards) => {
    const home = await open();
    home.getState().moveCard(card, target);
    expect(home.getState().cards).toEqual(cards);
  });

  it('puts a widget instance on the page and takes it off again', async () => {
    const home = await open();
    // Within one test this gives the same module as openHome did, so both work on one store.
    const { toggleInstanceOnHome } = await import('.');
    expect(toggleInstanceOnHome('i1')).toBe(true);
    expect(home.getState().cards).toEqual(['a', 'b', 'c', 'widget:i1']);
    expect(toggleInstanceOnHome('i1')).toBe(false);
    expect(home.getState().cards).toEqual(['a', 'b', 'c']);
  });

  it('starts only with views that can be opened again', async () => {
    const home = await open();
    home.getState().setStartupView('widget:x');
    home.getState().setLastView('settings');
    expect(home.getState()).toMatchObject({ startupView: 'notes', lastView: 'notes' });
    home.getState().setStartupView('last');
    home.getState().setLastView('todo');
    expect(home.getState()).toMatchObject({ startupView: 'last', lastView: 'todo' });
  });

  it('forgets with the next start that the assistant was hidden for this one', async () => {
    const home = await open();
    home.getState().hideAiBarThisSession();
    // The item from open lacks the field anyway. Adding a card forces a write after the flag was
    // set, and only that makes the check below tell something.
    home.getState().addCard('d');
    expect(readItem('Zezar-home').state).not.toHaveProperty('aiBarHiddenThisSession');
  });
});
