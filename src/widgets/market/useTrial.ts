/*
 * Requests a draft for a store widget, gives the caller its id or an error text, and discards the
 * draft when the store id changes or the component unmounts.
 */
import { useEffect, useState } from 'react';
import { errorMessage } from '../../../common/errorMessage';
import { requireBridge } from '../../api/bridge';

interface Trial {
  readonly draftId?: string;
  readonly error?: string;
}

const FAILURE = '无法加载试用';

/** A draft of a store widget that lasts as long as the caller shows it. */
export function useTrial(storeId: string): Trial {
  const [trial, setTrial] = useState<Trial>({});
  useEffect(() => {
    let hasEnded = false;
    // Kept beside the state because the cleanup closes over the render that started the effect and
    // would not see the later `trial`.
    let shown: Trial = {};
    void startTrial(storeId).then((started) => {
      // The cleanup has already run with an empty `shown`, so a draft that arrives now has to be
      // discarded here.
      if (hasEnded) return discard(started);
      shown = started;
      setTrial(started);
    });
    return () => {
      hasEnded = true;
      discard(shown);
      setTrial({});
    };
  }, [storeId]);
  return trial;
}

/**
 * Turns failures into an `error` value instead of rejecting, so the effect needs no `catch`.
 */
async function startTrial(storeId: string): Promise<Trial> {
  try {
    const answer = await requireBridge().widgets.storePreview(storeId);
    return answer.success ? { draftId: answer.data } : { error: answer.error || FAILURE };
  } catch (error) {
    return { error: errorMessage(error) || FAILURE };
  }
}

function discard({ draftId }: Trial): void {
  if (!draftId) return;
  requireBridge()
    .widgets.discardDraft(draftId)
    .catch((error) => console.error('[widgets] 丢弃试用草稿失败:', error));
}
