import type { ConnectPart } from '../../../common/types/sync/phoneConnect';

export interface ChecklistItem {
  readonly id: ConnectPart;
  readonly title: string;
  readonly hint: string;
}

/** What the connection code can carry to the phone. */
export const SETUP_CHECKLIST: readonly ChecklistItem[] = [
  { id: 'sync', title: '同步账号', hint: '连上后笔记、待办和组件会自动同步' },
  { id: 'ai', title: 'AI 设置', hint: '服务商、接口地址、API Key 和模型' },
  { id: 'stt', title: '语音转文字', hint: '火山引擎语音识别' },
];
