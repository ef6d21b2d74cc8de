/*
 * Holds a small set of texts in both languages and exports one of the two. The choice is made
 * once, when the module loads, from defaultLanguage; a later setLanguage doesn't change it. These
 * texts don't pass through lookUp, so they are read as plain properties.
 */
import { defaultLanguage } from './languages';

const zh = {
  platform: '系统',
  windowKinds: {
    note: '笔记',
    todo: '待办',
    widget: '组件',
    'home-card': '主页卡片',
    'external-file': '外部文件',
  },
  unknownWindow: '无效的窗口参数',
  focusRunning: '正在专注',
  focusPaused: '已暂停',
  focusActions: {
    pause: '暂停',
    resume: '继续',
    stop: '结束',
    'conceal-overlay': '收起',
    'reveal-overlay': '展开',
    'show-main': '回到 Zezar',
  },
  reminder: '待办提醒',
  // A function, as there is no placeholder to fill in here: 3 gives "另有 3 项".
  moreReminders: (count: number) => `另有 ${count} 项`,
  dismissReminder: '忽略',
  snoozeReminder: '10 分钟后',
  completeTodo: '完成',
};

/**
 * Typed by the Chinese set, so that both have the same keys and functions and the export can be
 * used without knowing which was chosen.
 */
const en: typeof zh = {
  platform: 'System',
  windowKinds: {
    note: 'Note',
    todo: 'Todos',
    widget: 'Widget',
    'home-card': 'Home card',
    'external-file': 'File',
  },
  unknownWindow: 'Invalid window parameters',
  focusRunning: 'In focus',
  focusPaused: 'Paused',
  focusActions: {
    pause: 'Pause',
    resume: 'Resume',
    stop: 'Stop',
    'conceal-overlay': 'Hide',
    'reveal-overlay': 'Show',
    'show-main': 'Back to Zezar',
  },
  reminder: 'Todo reminder',
  moreReminders: (count: number) => `${count} more`,
  dismissReminder: 'Dismiss',
  snoozeReminder: 'In 10 minutes',
  completeTodo: 'Complete',
};

/** What the first pages say and the catalogue lacks. Secondary windows keep the language they start with. */
export const texts = defaultLanguage === 'zh-CN' ? zh : en;
