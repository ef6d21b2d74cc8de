/*
 * Follows four conflict questions through one sync pass and records the order in which their
 * dialogs may close. A dialog closes when settleChosen resolves, which can be well after the user
 * has chosen.
 */
import { setImmediate as afterTurn } from 'node:timers/promises';
import { expect, it } from 'vitest';
import type { ConflictQuestion } from '../../services/sync/records';
import { ConflictQuestions } from './ConflictQuestions';

const QUESTION: ConflictQuestion = {
  ...{ fileId: '', fileName: '', fileType: 'note', localTime: 0, remoteTime: 0, remoteVersion: '' },
  localVersion: {
    ...{ id: 'n', title: '', content: '', note_type: 'markdown', tags: '', category: '', meta: null },
    ...{ created_at: 0, updated_at: 0, is_pinned: 0, is_favorite: 0, is_deleted: 0, deleted_at: null },
  },
};

it('holds each dialog until its text has arrived, the pass has another question, or it ends', async () => {
  const questions = new ConflictQuestions(() => {});
  const closed: string[] = [];
  const ask = async (fileId: string) => {
    void questions.ask({ ...QUESTION, fileId });
    // One turn of the event loop lets pending promise callbacks run, so closed is up to date for
    // the next check.
    await afterTurn();
  };
  // The question's id is the file's id behind 'conflict_'. The wait for closing is not awaited, as
  // it may last until a later step.
  const choose = async (fileId: string, side: 'local' | 'remote') => {
    questions.answer(`conflict_${fileId}`, side);
    void questions.settleChosen().then(() => closed.push(fileId));
    await afterTurn();
  };

  await ask('1');
  await choose('1', 'remote');
  expect(closed).toEqual([]);
  // The pass waits for this answer, and the user can't give it behind the first dialog.
  await ask('2');
  expect(closed).toEqual(['1']);

  await choose('2', 'remote');
  // The arrival of another file's text must not close the dialog of file 2.
  questions.noteArrival('1');
  await afterTurn();
  expect(closed).toEqual(['1']);
  questions.noteArrival('2');
  await afterTurn();
  expect(closed).toEqual(['1', '2']);

  await ask('3');
  await choose('3', 'local');
  await ask('4');
  await choose('4', 'remote');
  expect(closed).toEqual(['1', '2', '3']);
  // No text for file 4 has arrived and no question follows, so the end of the pass has to release
  // its dialog.
  questions.endPass();
  await afterTurn();
  expect(closed).toEqual(['1', '2', '3', '4']);
});
