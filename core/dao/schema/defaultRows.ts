import type { Database } from 'better-sqlite3';
import { detectDefaultLanguage } from '../../utils/defaultLanguage';

/** The change time of what nobody chose: a new computer's defaults must not look newer than choices made elsewhere. */
export const DEFAULT_CHANGE_TIME = '1970-01-01 00:00:01';

/** Gives every setting that has no value its default; what the user chose stays. */
export function insertDefaultSettings(db: Database, changedAt = DEFAULT_CHANGE_TIME): void {
  const insert = db.prepare(`
    INSERT INTO settings (key, value, type, description, updated_at)
    SELECT :key, :value, :type, :description, :changedAt
    WHERE NOT EXISTS (SELECT 1 FROM settings WHERE key = :key)
  `);
  for (const [key, value, type, description] of getDefaultSettings()) {
    insert.run({ key, value, type, description, changedAt });
  }
}

export function insertDefaultCategories(db: Database): void {
  // Not INSERT OR IGNORE, which uses up an id for each row that it leaves out.
  const insert = db.prepare(`
    INSERT INTO categories (name, color, icon, sort_order)
    SELECT :name, :color, :icon, :order
    WHERE NOT EXISTS (SELECT 1 FROM categories WHERE name = :name)
  `);
  for (const [order, [name, color, icon]] of DEFAULT_CATEGORIES.entries()) {
    insert.run({ name, color, icon, order });
  }
}

type SettingRow = readonly [key: string, value: string, type: string, description: string];

function getDefaultSettings(): readonly SettingRow[] {
  return [
    ['theme', 'system', 'string', '主题模式'],
    ['customThemeColor', '#1976d2', 'string', '主色调'],
    ['titleBarStyle', 'windows', 'string', '标题栏样式'],
    ['language', detectDefaultLanguage(), 'string', '界面语言'],
    ['maskOpacity', 'medium', 'string', '遮罩强度'],
    ['whiteboardStyle', 'neat', 'string', '画布视觉风格 (neat | sketchy)'],
    ['backgroundPattern', 'none', 'string', '背景花纹'],
    ['patternOpacity', '1', 'number', '花纹强度'],
    ['auto_save', 'true', 'boolean', '自动保存'],
    ['auto_save_interval', '3000', 'number', '自动保存间隔(ms)'],
    ['window_width', '1200', 'number', '窗口宽度'],
    ['window_height', '800', 'number', '窗口高度'],
    ['window_x', 'center', 'string', '窗口X位置'],
    ['window_y', 'center', 'string', '窗口Y位置'],
    ['userAvatar', '', 'string', '用户头像'],
    ['mcpEnabled', 'false', 'boolean', 'MCP服务开关'],
  ];
}

const DEFAULT_CATEGORIES = [
  ['default', '#1976d2', 'folder'],
  ['工作', '#f44336', 'work'],
  ['学习', '#4caf50', 'school'],
  ['生活', '#ff9800', 'home'],
  ['想法', '#9c27b0', 'lightbulb'],
] as const;
