/*
 * Runs the deletion twice on one stored conversation, refused at first and then confirmed, with a
 * fake core to take the request.
 */
import { expect, it, onTestFinished } from 'vitest';
import { startFakeCore } from '../../api/fakeCore';
import { useStore } from '../../store/useStore';
import { subscribeNotify } from '../../ui/notify/notify';
import { removeConversations } from './removeConversations';

it('deletes conversations only after a yes', async () => {
  const core = startFakeCore({ 'conversation:delete-many': () => ({ success: true }) });
  // Taken from the front, one for each question. A third question would get undefined, which
  // counts as a no.
  const answers = [false, true];
  onTestFinished(
    subscribeNotify((event) => event.type === 'confirm' && event.resolve(answers.shift() === true)),
  );
  const conversation = {
    id: 'a',
    title: '旅行',
    noteId: null,
    source: 'general' as const,
    messages: [],
    createdAt: 1,
    updatedAt: 1,
  };
  useStore.setState({ aiConversations: [conversation] });
  // A function, so that the count is read after the awaited call beside it has finished.
  const left = () => useStore.getState().aiConversations.length;

  expect([await removeConversations(['a']), left()]).toEqual([false, 1]);
  expect([await removeConversations(['a']), left()]).toEqual([true, 0]);
  // Polled, because `removeConversations` doesn't wait for the request. The single entry also
  // shows that the refused run sent none.
  await expect.poll(() => core.asked('conversation:delete-many')).toEqual([[['a']]]);
});
