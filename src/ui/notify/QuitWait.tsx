import { useMemo } from 'react';
import { useStore } from 'zustand';
import { requireBridge } from '../../api/bridge';
import { translate } from '../../i18n/translate';
import { longWork, nameWorks } from '../../store/longWork';
import type { ConfirmEvent } from './notify';
import { QuestionDialog } from './QuestionDialog';

/** Says what the end of the program waits for, and lets the user decide otherwise. It goes with the last of that work. */
export function QuitWait() {
  const works = useStore(longWork, ({ running, isHoldingQuit }) => (isHoldingQuit ? nameWorks(running) : ''));
  const question = useMemo(() => (works ? askAbout(works) : undefined), [works]);
  return <QuestionDialog question={question} onAnswered={() => {}} />;
}

const askAbout = (works: string): ConfirmEvent => ({
  type: 'confirm',
  title: translate('longWork.title'),
  message: translate('longWork.message', { works }),
  confirmText: translate('longWork.now'),
  cancelText: translate('longWork.stay'),
  danger: true,
  resolve: (quitsNow) => void requireBridge().longWork.decideQuit(quitsNow),
});
