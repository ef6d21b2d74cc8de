import { useEffect, useState } from 'react';
import type { AutomationTask } from '../../../../common/types/ai/automation';
import { reportFailure, reportResult } from '../../../ui/notify/notify';

/** The tasks that are still to run; null until the core has answered. */
export function useScheduledTasks() {
  const [tasks, setTasks] = useState<readonly AutomationTask[] | null>(null);
  useEffect(() => {
    void listWaiting().then(setTasks);
  }, []);

  const cancel = async (id: string) => {
    // Whatever comes of it, the list that is read next shows it.
    await appBridge.ai.removeAutomation(id).then(
      (answer) => reportResult(answer, '取消定时任务'),
      (error) => reportFailure(error, '取消定时任务'),
    );
    setTasks(await listWaiting());
  };
  return { tasks, cancel };
}

async function listWaiting(): Promise<readonly AutomationTask[]> {
  try {
    const answer = await appBridge.ai.listAutomations();
    return answer.success && answer.data ? answer.data.filter(({ finished }) => !finished) : [];
  } catch (error) {
    console.error('加载定时任务失败:', error);
    return [];
  }
}
