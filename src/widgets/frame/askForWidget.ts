import { confirmAction } from '../../ui/notify/notify';

const PAUSE_MS = 3000;

const asking = new Set<string>();
const pauses = new Map<string, Promise<void>>();

interface WidgetQuestion {
  readonly widgetId: string;
  readonly title: string;
  readonly message: string;
  /** Whether the frame that asks has left the page. */
  readonly isGone: () => boolean;
}

/**
 * Asks the user one question of a widget at a time, and answers further ones with "no". After a "no" the next one
 * waits, so that a widget that asks for ever can still be left or deleted.
 */
export async function askForWidget({ widgetId, isGone, ...question }: WidgetQuestion): Promise<boolean> {
  if (asking.has(widgetId)) return false;
  asking.add(widgetId);
  try {
    await pauses.get(widgetId);
    if (isGone()) return false;
    const isConfirmed = await confirmAction(question);
    if (!isConfirmed) pauses.set(widgetId, new Promise((resolve) => setTimeout(resolve, PAUSE_MS)));
    return isConfirmed;
  } finally {
    asking.delete(widgetId);
  }
}
