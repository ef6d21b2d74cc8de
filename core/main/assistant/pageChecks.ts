/*
 * Puts questions to the main window's page and turns its untyped answers into typed results for
 * the assistant. The two checks go through `ask`, which separates a page that can't answer from a
 * function that failed, while the visible note's id is read as a plain value and looked up in the
 * database.
 */
import { isRecord } from '../../../common/isRecord';
import type { NoteRecord } from '../../../common/types/notes/note';
import type { WidgetProblem } from '../../../common/types/widgets/widget';
import type { NoteDAO } from '../../dao/NoteDAO';
import type { CanvasCheckRequest, CanvasCheckResult, WidgetCheckRequest } from '../../services/aichat/engine';
import { type DesktopWindow, PageCallError } from '../../shell';

// What only the main window's page can tell the assistant. Each answer is null when there is no page to ask.

const CANVAS_CHECK_MS = 60_000;
const WIDGET_CHECK_MS = 90_000;

type MainPage = DesktopWindow | undefined;

export async function checkCanvas(
  window: MainPage,
  request: CanvasCheckRequest,
): Promise<CanvasCheckResult | null> {
  const answer = await ask(window, '__zezarCanvasCheck', request, CANVAS_CHECK_MS);
  if (!isRecord(answer)) return null;
  const { ok, error, summary, warnings, image } = answer;
  // A missing `ok` counts as a failure too, and the error becomes text whatever its type was.
  if (!ok) return { ok: false, error: String(error) };
  return {
    ok: true,
    summary,
    warnings: Array.isArray(warnings) ? warnings.map(String) : [],
    ...(typeof image === 'string' && { image }),
  };
}

export async function checkWidget(
  window: MainPage,
  request: WidgetCheckRequest,
): Promise<WidgetProblem[] | null> {
  const answer = await ask(window, '__zezarWidgetCheck', request, WIDGET_CHECK_MS);
  if (!Array.isArray(answer)) return null;
  // An empty list stays empty and means the page found no problem, unlike null, which means there
  // was no usable answer.
  return answer.filter(isRecord).map(({ message, stack }) => ({
    message: String(message),
    ...(typeof stack === 'string' && { stack }),
  }));
}

export async function readVisibleNote(window: MainPage, noteDAO: NoteDAO): Promise<NoteRecord | null> {
  try {
    const id = await window?.readPageValue('__zezarVisibleNoteId');
    return typeof id === 'number' || typeof id === 'string' ? noteDAO.findById(id) : null;
  } catch {
    // A page that does not answer shows no note.
    return null;
  }
}

/** Throws only what the page's own function has thrown. */
async function ask(window: MainPage, ...question: Parameters<DesktopWindow['callPage']>): Promise<unknown> {
  try {
    // The `await` is needed here: a promise returned without it would reject outside this `try`,
    // and the catch would never see it.
    return await window?.callPage(...question);
  } catch (error) {
    // Errors of other classes are passed on as well.
    if (error instanceof PageCallError && error.reason !== 'failed') return null;
    throw error;
  }
}
