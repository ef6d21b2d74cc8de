/*
 * Runs the conversation actions in the whole main store against a fake core, and checks both the
 * state and what the core was asked. Before each test the store goes back to its initial state
 * with note 7 added, and the core accepts saves and deletions; tests that need other answers start
 * their own. State changes can be checked at once, but saves are sent a moment later and have to
 * be polled for.
 */
import { beforeEach, expect, it } from 'vitest';
import { noteRecord } from '../../../common/testRecords';
import type { ConversationHead, ConversationRecord } from '../../../common/types/ai/conversation';
import { startFakeCore } from '../../api/fakeCore';
import { useStore } from '../useStore';
import { toPageNote } from './notes/noteList';

const initial = useStore.getInitialState();
const state = () => useStore.getState();

let core: ReturnType<typeof startFakeCore>;

beforeEach(() => {
  // With true the state is replaced and not merged, so conversations and bindings of the previous
  // test vanish. The actions survive because the initial state contains them.
  useStore.setState({ ...initial, notes: [toPageNote(noteRecord({ id: 7 }))] }, true);
  core = startFakeCore({
    'conversation:save': () => ({ success: true }),
    'conversation:delete-many': () => ({ success: true }),
  });
});

const MESSAGES = [{ role: 'user', content: 'x' }] as const;

function conversation(fields: Partial<ConversationRecord> & { readonly id: string }): ConversationRecord {
  return { title: '', noteId: null, source: 'general', messages: [], createdAt: 1, updatedAt: 1, ...fields };
}

/**
 * What a list load delivers: no messages, just their count, which is 2 unless the fields say
 * otherwise.
 */
function head(fields: Partial<ConversationHead> & { readonly id: string }): ConversationHead {
  const { messages: _unread, ...known } = conversation(fields);
  return { ...known, messageCount: 2, ...fields };
}

it('reads what was said when it is looked at, and again when that has changed meanwhile', async () => {
  let updatedAt = 1;
  // A function, so that the fake core answers with the time of change that holds when it is asked.
  const stored = () => conversation({ id: 'c', updatedAt, messages: MESSAGES });
  core = startFakeCore({
    'conversation:get-all': () => ({ success: true, data: [head({ id: 'c', updatedAt })] }),
    'conversation:get': () => ({ success: true, data: stored() }),
  });
  await state().loadAiConversations();
  expect(state().aiConversations[0]).toMatchObject({ messages: [], isRead: false, messageCount: 2 });
  // Each row gives the time of the last change and the readings made by then. The second load
  // finds time 1 again and keeps the conversation as read; the third finds 2 instead of 1, marks
  // it unread, and so causes a second reading.
  for (const [time, readings] of [
    [1, 1],
    [1, 1],
    [2, 2],
  ] as const) {
    updatedAt = time;
    await state().loadAiConversations();
    await state().aiReadConversation('c');
    expect(core.asked('conversation:get')).toHaveLength(readings);
    expect(state().aiConversations).toMatchObject([{ ...stored(), isRead: true }]);
  }
});

it('never sends messages to the core', async () => {
  state().aiApplyConversation(conversation({ id: 'c', messages: MESSAGES }));
  state().aiUpdateConv('c', { title: '新标题' });
  await expect.poll(() => core.asked('conversation:save')).toHaveLength(1);
  // The comparison is exact, so a messages key in what is sent would fail here. The time is left
  // open because an update stamps the current one.
  expect(core.asked('conversation:save')[0]).toEqual([
    {
      id: 'c',
      title: '新标题',
      noteId: null,
      source: 'general',
      createdAt: 1,
      updatedAt: expect.any(Number),
    },
  ]);
  expect(state().aiConversations[0]?.messages).toEqual(MESSAGES);
});

it('begins a general conversation, and leaves the open note open', () => {
  state().setSelectedNoteId(7);
  const id = state().aiNewChat();
  expect(state()).toMatchObject({ aiActiveConvId: id, selectedNoteId: 7 });
  expect(state().aiConversations[0]).toMatchObject({ title: '新对话', source: 'general', noteId: null });
});

it('has one conversation for each note, and finds one that was never bound', () => {
  state().setSelectedNoteId(7);
  const general = state().aiNewChat({ activate: false });
  const ofNote = state().aiEnsureNoteChat(7, { activate: false });
  expect(state()).toMatchObject({ aiActiveConvId: null, selectedNoteId: 7 });
  // Note ids are compared as strings, so 7 and '7' lead to the same conversation. This call also
  // activates it, which the one before had declined.
  expect(state().aiEnsureNoteChat('7')).toBe(ofNote);
  expect(state().aiActiveConvId).toBe(ofNote);

  // A pushed conversation carries its note but enters no binding. It is found by its noteId, and
  // asking for it then binds it.
  state().aiApplyConversation(conversation({ id: 'c', noteId: '8' }));
  expect(state().aiEnsureNoteChat(8)).toBe('c');
  expect(state().aiNoteConversationMap).toEqual({ 7: ofNote, 8: 'c' });
  // The general one, that of note 7 and the pushed one: nothing was begun twice.
  expect(state().aiConversations).toHaveLength(3);

  state().aiSwitchConv(ofNote);
  expect(state().selectedNoteId).toBe(7);
  state().aiSwitchConv(general);
  expect(state()).toMatchObject({ aiActiveConvId: general, selectedNoteId: 7 });
});

it('shows the first conversation that is left when the active one goes', () => {
  // Each new one goes to the front, so the list is c, b, a. With a gone, b stays active; with b
  // gone, c is first of what is left.
  for (const id of ['a', 'b', 'c']) state().aiApplyConversation(conversation({ id }));
  state().aiSetActiveConv('b');
  state().aiDeleteConvs(['a']);
  expect(state().aiActiveConvId).toBe('b');
  state().aiDeleteConvs(['b']);
  expect(state().aiActiveConvId).toBe('c');
  state().aiDeleteConvs(['c']);
  expect(state().aiActiveConvId).toBeNull();
});

it('orders what the core has stored by its last change, and keeps the index when that fails', async () => {
  startFakeCore({
    'conversation:get-all': () => ({
      success: true,
      data: [
        head({ id: 'old', updatedAt: null }),
        head({ id: 'mid', updatedAt: 2 }),
        head({ id: 'new', updatedAt: 3 }),
      ],
    }),
  });
  // A missing time counts as 0, which puts "old" last.
  await state().loadAiConversations();
  // This core has no answers, so the second load fails; it must leave the list of the first one in
  // place.
  startFakeCore();
  await state().loadAiConversations();
  expect(state().aiConversations.map(({ id }) => id)).toEqual(['new', 'mid', 'old']);
});
