/*
 * Wraps the requests to the memory engine with the flags that show them as busy and the notice
 * that tells how they ended. The actions pass through one `run`, which awaits the request, lets
 * the action word its answer and reloads the status. The status shown thus comes from the engine
 * and is not guessed from the answer.
 */
import { useState } from 'react';
import type { MemoryIndexRun } from '../../../common/types/ai/memory';
import { runLongWork } from '../../store/longWork';
import { useIsShown } from '../../utils/hooks/useIsShown';
import { failed, type MemoryNotice, type SetNotice, succeeded } from './notice';

export type EngineActions = ReturnType<typeof useEngineActions>;

interface Around {
  readonly setNotice: SetNotice;
  readonly loadMemoryStatus: () => Promise<void>;
  readonly loadMemoryData: () => Promise<void>;
}

/** What the user can ask of the memory engine. Each action ends with a fresh look at its state. */
export function useEngineActions({ setNotice, loadMemoryStatus, loadMemoryData }: Around) {
  const [isRetrying, setRetrying] = useState(false);
  const [isOrganising, setOrganising] = useState(false);
  const [isDownloading, setDownloading] = useState(false);
  const isShown = useIsShown();
  const { mem0 } = appBridge;

  // `tell` answers null when there is nothing to say. A rejected request is logged and answers
  // null as well, so `run` does not throw for it and the callers can reset their flags without a
  // `finally`.
  const run = async <Answer>(request: Promise<Answer>, tell: (answer: Answer) => MemoryNotice | null) => {
    let notice: MemoryNotice | null = null;
    try {
      notice = tell(await request);
      if (notice) setNotice(notice);
    } catch (error) {
      console.error('记忆引擎请求失败:', error);
    }
    // Outside the `try`, so the status is read after a failure too: a switch that was refused then
    // shows what the engine holds.
    await loadMemoryStatus();
    return notice;
  };

  return {
    isRetrying,
    isOrganising,
    isDownloading,
    async retry() {
      setRetrying(true);
      await run(mem0.retryInit(), (answer) =>
        answer.success ? null : failed(`启动失败：${answer.error || '未知错误'}`),
      );
      setRetrying(false);
    },
    async organise() {
      setOrganising(true);
      await run(mem0.migrateHistorical(), describeIndexRun);
      // The run may have added or changed memories, which the status does not carry.
      await loadMemoryData();
      setOrganising(false);
    },
    setAutoMemory: (value: boolean) =>
      run(mem0.setSetting({ key: 'auto_memory', value }), (answer) =>
        answer.success ? null : failed(answer.error || '设置失败'),
      ),
    async download(modelId: string) {
      // Takes away the outcome of an earlier action, which could be read as that of this download.
      setNotice(null);
      setDownloading(true);
      await runLongWork(
        'memoryModel',
        async () => {
          // The same outcome goes two ways: `run` sets the notice of the tab, and the returned
          // message goes to the long work. Undefined means there is nothing to report.
          const notice = await run(mem0.downloadModel({ modelId }), (answer) => {
            if (answer.success) return succeeded('已切换到新模型');
            // The presence of the key counts, not its value. Stopping a download is the user's own
            // wish, so it is not told as an error.
            return 'cancelled' in answer ? null : failed(answer.error || '下载失败');
          });
          return notice ? { severity: notice.kind, message: notice.text } : undefined;
        },
        { isShown },
      );
      setDownloading(false);
    },
    cancelDownload: () => run(mem0.cancelDownload(), () => null),
    switchModel: (modelId: string) =>
      run(mem0.setModel({ modelId }), (answer) =>
        answer.success ? null : failed(answer.error || '切换失败'),
      ),
  };
}

/**
 * `updatedCount` may be absent and then counts as 0: 3 new ones read "新增 3 条，更新 0 条", and none of
 * either "已是最新".
 */
function describeIndexRun({ success, error, memoryCount, updatedCount = 0 }: MemoryIndexRun): MemoryNotice {
  if (!success) return failed(error || '整理失败');
  return succeeded(
    memoryCount + updatedCount > 0 ? `新增 ${memoryCount} 条，更新 ${updatedCount} 条` : '已是最新',
  );
}
