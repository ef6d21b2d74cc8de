import { getInstance } from '../dao/DatabaseManager';

/** Answers at once what only asks, and anything else as soon as no other process holds the database. */
export function answerInTurn<Answer>(asks: boolean | undefined, answer: () => Answer) {
  return asks ? answer() : getInstance().whenWritable(answer, { isWatched: true });
}
