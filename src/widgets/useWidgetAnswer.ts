import { useEffect, useState } from 'react';
import type { AppBridge } from '../../common/bridge';
import type { ResultEnvelope } from '../../common/types/result';
import { findBridge, requireBridge } from '../api/bridge';
import type { EarlyAnswer } from '../utils/EarlyAnswer';

/** Has to be the same function each time, or it is asked again. */
export type WidgetQuestion<Data> = (
  widgets: AppBridge['widgets'],
  id: string,
) => Promise<ResultEnvelope<Data>>;

const readers = new Set<() => void>();

/**
 * What the core says about a widget or an instance, asked again whenever any of them changes. Undefined until the first
 * answer about this id is there; null after a failure, and without an id. `early` has what was asked before the view was drawn.
 */
export function useWidgetAnswer<Data>(
  question: WidgetQuestion<Data>,
  id: string | null,
  early?: EarlyAnswer<string | null, Data | null>,
): Data | null | undefined {
  const [answer, setAnswer] = useState<
    { readonly id: string | null; readonly data: Data | null } | undefined
  >(() => {
    const data = early?.find(id);
    return data === undefined ? undefined : { id, data };
  });

  useEffect(() => {
    if (id === null) return;
    let latest = 0;
    const read = async () => {
      const round = ++latest;
      const data = await askWidgets(question, id);
      if (round === latest) setAnswer({ id, data });
    };
    const stopListening = findBridge()?.widgets?.onListChanged(read);
    readers.add(read);
    void read();
    return () => {
      latest++;
      readers.delete(read);
      stopListening?.();
      setAnswer(undefined);
    };
  }, [question, id]);

  if (id === null) return null;
  return answer?.id === id ? answer.data : undefined;
}

/** For a change that the core doesn't count as one of the widgets: a note has got a link to an instance. */
export function askAboutWidgetsAgain(): void {
  for (const read of readers) read();
}

export async function askWidgets<Data>(
  question: WidgetQuestion<Data>,
  id: string | null,
): Promise<Data | null> {
  if (id === null) return null;
  try {
    const answer = await question(requireBridge().widgets, id);
    return (answer.success && answer.data) || null;
  } catch (error) {
    console.error('[widgets] 读取失败:', error);
    return null;
  }
}
