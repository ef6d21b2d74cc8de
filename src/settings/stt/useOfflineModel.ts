import { useEffect, useState } from 'react';
import { errorMessage } from '../../../common/errorMessage';

export type OfflineModel = ReturnType<typeof useOfflineModel>;

interface Report {
  readonly severity: 'info' | 'success' | 'error';
  readonly text: string;
}

/** Downloads and loads the model that recognises speech on this computer, and tells how that goes. */
export function useOfflineModel(reloadConfig: () => Promise<void>) {
  const [isPreparing, setPreparing] = useState(false);
  const [report, setReport] = useState<Report>();
  useEffect(() => {
    const downloading: Report = { severity: 'info', text: '正在下载并加载模型，请保持网络连接…' };
    return appBridge.stt.onModelProgress(() => setReport(downloading));
  }, []);

  const prepare = async () => {
    setPreparing(true);
    setReport({ severity: 'info', text: '正在准备离线模型…' });
    try {
      const answer = await appBridge.stt.prepareOffline();
      if (!answer.success) throw new Error(answer.error);
      await reloadConfig();
      setReport({ severity: 'success', text: '模型已就绪，现在可以断网转写。' });
    } catch (error) {
      setReport({ severity: 'error', text: errorMessage(error) });
    } finally {
      setPreparing(false);
    }
  };
  return { isPreparing, report, prepare };
}
