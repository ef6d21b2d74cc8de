import { PageCallError } from '../../types/pageCallError';
import type { ConnectedPage, Question } from './ConnectedPage';

/**
 * Asks all pages of a window and waits for them all. One that fails or answers that it failed speaks for the window:
 * its unsaved text must not be lost because another page had nothing to save. Otherwise the newest answers.
 */
export async function askPages(
  pages: readonly ConnectedPage[],
  question: Question,
  timeoutMs: number,
): Promise<unknown> {
  const outcomes = await Promise.allSettled(pages.map((page) => page.ask(question, timeoutMs)));
  const errors = outcomes.flatMap((outcome) => (outcome.status === 'rejected' ? [outcome.reason] : []));
  const answers = outcomes.flatMap((outcome) => (outcome.status === 'fulfilled' ? [outcome.value] : []));

  const failure = errors.find((error) => !isAbsence(error));
  if (failure) throw failure;
  if (answers.length > 0) return answers.find(isFailure) ?? answers.at(-1);
  throw errors.at(-1) ?? new PageCallError('closed', 'The window shows no page');
}

/** The page has nothing to say: it is gone, or does not offer what was asked for. */
function isAbsence(error: unknown): boolean {
  return error instanceof PageCallError && (error.reason === 'closed' || error.reason === 'no-function');
}

function isFailure(answer: unknown): boolean {
  if (typeof answer !== 'object' || answer === null) return answer === false;
  return 'success' in answer && answer.success === false;
}
