import { confirmAction } from './notify';

interface Closing {
  /** Something was typed that goes with the dialog. */
  readonly hasTyped: boolean;
  readonly close: () => void;
}

/** For Escape and a click beside a dialog. Both always lead out of it, but take along nothing typed without a question. */
export async function closeOrAsk({ hasTyped, close }: Closing): Promise<void> {
  if (hasTyped && !(await confirmAction(QUESTION))) return;
  close();
}

const QUESTION = {
  title: '放弃修改？',
  message: '这里输入的内容还没有保存。',
  confirmText: '放弃',
  cancelText: '继续编辑',
  danger: true,
};
