/*
 * Starts the preparation of the offline model and follows it to its end. A run begun on this visit
 * is tracked by isAsked and its outcome; one found in the stored status is followed by loading the
 * form every second.
 */
import { useEffect, useState } from 'react';
import { errorMessage } from '../../../common/errorMessage';
import type { OfflineSpeechStatus } from '../../../common/types/ai/speech';
import { runLongWork } from '../../store/longWork';
import { useIsShown } from '../../utils/hooks/useIsShown';
import type { SttSettingsForm } from './useSttSettings';

export type OfflineModel = ReturnType<typeof useOfflineModel>;

const LOOK_AGAIN_MS = 1000;

interface Report {
  readonly severity: 'info' | 'success' | 'error';
  readonly text: string;
}

/** Downloads and loads the model that recognises speech on this computer, and tells how that goes. */
export function useOfflineModel(form: SttSettingsForm['form'], { ready, busy }: OfflineSpeechStatus) {
  const isShown = useIsShown();
  const [isAsked, setAsked] = useState(false);
  const [report, setReport] = useState<Report>();
  useEffect(() => {
    // One object serves all progress events, so repeated events set the same state and React can
    // skip the redraw.
    const downloading: Report = { severity: 'info', text: '正在下载并加载模型，请保持网络连接…' };
    return appBridge.stt.onModelProgress(() => setReport(downloading));
  }, []);

  // Begun before the tab was left. Nobody tells this visit of its end.
  const isUnderWay = busy && !ready && !isAsked;
  useEffect(() => {
    if (!isUnderWay) return;
    const timer = setInterval(() => void form.load(), LOOK_AGAIN_MS);
    return () => clearInterval(timer);
  }, [form, isUnderWay]);

  const prepare = () =>
    runLongWork(
      'speechModel',
      async () => {
        setAsked(true);
        setReport({ severity: 'info', text: '正在准备离线模型…' });
        const outcome = await prepareModel();
        // Loaded before isAsked is cleared, so that the card goes from preparing to ready without
        // showing the model as missing in between.
        if (outcome.severity === 'success') await form.load();
        setReport({ severity: outcome.severity, text: outcome.message });
        setAsked(false);
        return outcome;
      },
      { isShown },
    );
  const isPreparing = isAsked || isUnderWay;
  // An info report only makes sense during the work, so a leftover one is hidden afterwards. A
  // success or an error stays.
  return { isPreparing, report: isPreparing || report?.severity !== 'info' ? report : undefined, prepare };
}

async function prepareModel() {
  try {
    const answer = await appBridge.stt.prepareOffline();
    if (!answer.success) throw new Error(answer.error);
    return { severity: 'success', message: '模型已就绪，现在可以断网转写。' } as const;
  } catch (error) {
    return { severity: 'error', message: errorMessage(error) } as const;
  }
}
