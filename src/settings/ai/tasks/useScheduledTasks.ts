import { useEffect, useState } from 'react';
import type { AutomationTask } from '../../../../common/types/ai/automation';
import { reportFailure, reportResult } from '../../../ui/notify/notify';

/** The tasks that are still to run, and those that were cancelled here; null until the core has answered. */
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
    const waiting = await listWaiting();
    setTasks((former) => {
      if (!former || waiting.length === 0) return waiting;
      const latest = new Map(waiting.map((task) => [task.id, task]));
      const kept = former.flatMap((task) => {
        const present = latest.get(task.id);
        latest.delete(task.id);
        if (present) return present;
        // A cancelled one keeps its row, or the next one's button would come under the pointer.
        return task.finished || task.id === id ? { ...task, finished: true as const } : [];
      });
      return [...kept, ...latest.values()];
    });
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
