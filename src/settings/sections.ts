/*
 * Defines which sections the settings have, how they are grouped and in what order they stand. The
 * search index is built from the groups, while the flat list serves to look a section up by its
 * id. Only the type of the icons is imported, so this module doesn't load the drawings.
 */
import type { SECTION_ICONS } from './sectionIcons';

export interface SettingsSection {
  /** Stored, and named by links from elsewhere: it never changes, wherever the section stands. */
  readonly id: number;
  /**
   * Also the label of the tab's own search entry, and the category of each entry in it.
   */
  readonly name: string;
  readonly icon: keyof typeof SECTION_ICONS;
}

interface SettingsGroup {
  /**
   * Left out for the last group, whose search entries then have no group either.
   */
  readonly label?: string;
  readonly items: readonly SettingsSection[];
}

/** The sections of the settings, in the order in which they are shown. */
export const SETTINGS_TAB_GROUPS: readonly SettingsGroup[] = [
  {
    label: '通用',
    items: [
      { id: 0, name: '通用', icon: 'general' },
      { id: 1, name: '外观', icon: 'appearance' },
      { id: 16, name: '桌面卡片', icon: 'desktopCards' },
      { id: 2, name: '快捷键', icon: 'shortcuts' },
    ],
  },
  {
    label: '记录',
    items: [
      { id: 10, name: '编辑器', icon: 'editor' },
      { id: 13, name: '笔记与文件', icon: 'files' },
      { id: 14, name: '待办', icon: 'todo' },
      { id: 12, name: '网页剪藏', icon: 'clipper' },
    ],
  },
  {
    label: '智能',
    items: [
      { id: 3, name: 'AI', icon: 'ai' },
      { id: 4, name: '语音转文字', icon: 'stt' },
      { id: 5, name: '记忆引擎', icon: 'memory' },
    ],
  },
  {
    label: '数据',
    items: [
      { id: 15, name: '连接手机', icon: 'phone' },
      { id: 6, name: '云同步', icon: 'cloud' },
      { id: 8, name: '数据管理', icon: 'data' },
    ],
  },
  {
    label: '高级',
    items: [
      { id: 7, name: '网络代理', icon: 'proxy' },
      { id: 9, name: 'MCP 服务', icon: 'mcp' },
    ],
  },
  { items: [{ id: 11, name: '关于', icon: 'about' }] },
];

/**
 * Ordered as shown, not by id: index 2 holds the section with id 16.
 */
export const SETTINGS_SECTIONS = SETTINGS_TAB_GROUPS.flatMap((group) => group.items);

/**
 * Answers undefined for an id that no section has, such as 17.
 */
export function findSettingsSection(id: number): SettingsSection | undefined {
  return SETTINGS_SECTIONS.find((section) => section.id === id);
}
