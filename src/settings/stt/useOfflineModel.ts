import { useEffect, useState } from 'react';
import { errorMessage } from '../../../common/errorMessage';
import type { OfflineSpeechStatus } from '../../../common/types/ai/speech';
import type { SttSettingsForm } from './useSttSettings';

export type OfflineModel = ReturnType<typeof useOfflineModel>;

const LOOK_AGAIN_MS = 1000;

interface Report {
  readonly severity: 'info' | 'success' | 'error';
  readonly text: string;
}

/** Downloads and loads the model that recognises speech on this computer, and tells how that goes. */
export function useOfflineModel(form: SttSettingsForm['form'], { ready, busy }: OfflineSpeechStatus) {
  const [isAsked, setAsked] = useState(false);
  const [report, setReport] = useState<Report>();
  useEffect(() => {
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

  const prepare = async () => {
    setAsked(true);
    setReport({ severity: 'info', text: '正在准备离线模型…' });
    try {
      const answer = await appBridge.stt.prepareOffline();
      if (!answer.success) throw new Error(answer.error);
      await form.load();
      setReport({ severity: 'success', text: '模型已就绪，现在可以断网转写。' });
    } catch (error) {
      setReport({ severity: 'error', text: errorMessage(error) });
    } finally {
      setAsked(false);
    }
  };
  const isPreparing = isAsked || isUnderWay;
  return { isPreparing, report: isPreparing || report?.severity !== 'info' ? report : undefined, prepare };
}
