import { type CatalogSetting, findCatalogSetting } from '../../../../common/chat/settingsCatalog';
import type { AcceptedSetting } from '../../../../common/types/ai/actionExecution';
import { getShell } from '../../../shell';
import { itemsOf, textOf } from '../../../utils/givenValues';

const MAX_CHANGES = 10;

/** The changes with nothing but key and value. Throws, with a text for the model, at the first that is not allowed. */
export function validateChanges(changes: unknown): AcceptedSetting[] {
  const items = itemsOf(changes);
  if (items.length === 0 || items.length > MAX_CHANGES) throw new Error(`一次请修改 1–${MAX_CHANGES} 项设置`);

  const seen = new Set<CatalogSetting>();
  return items.map(({ key, value }) => {
    const setting = findCatalogSetting(key);
    if (!setting || seen.has(setting)) throw new Error(`不支持或重复的设置：${textOf(key)}`);
    seen.add(setting);
    if (!fits(setting, value)) throw new Error(`${setting.label}的值不合法`);
    return { key: setting.key, value };
  });
}

/** Like `validateChanges`, and throws as well at what this computer can't do. */
export async function acceptChanges(changes: unknown): Promise<AcceptedSetting[]> {
  const accepted = validateChanges(changes);
  // A card that reported it as switched on would make the user feel hidden from a shared screen.
  if (accepted.some(({ key, value }) => key === 'hiddenMode' && value) && !(await canHideWindows())) {
    throw new Error('无法开启隐藏模式：当前环境不支持在截屏、录屏和屏幕共享时隐藏窗口');
  }
  return accepted;
}

/** A process without a desktop gives no answer. */
export async function canHideWindows(): Promise<boolean> {
  const abilities = await getShell()
    .windows.getAbilities()
    .catch(() => null);
  return abilities?.contentProtection === true;
}

export function summarizeChanges(changes: readonly AcceptedSetting[]): string {
  return changes.map(describeChange).join('；');
}

function fits(
  { options, type, min = -Infinity, max = Infinity }: CatalogSetting,
  value: unknown,
): value is AcceptedSetting['value'] {
  if (options) return typeof value === 'string' && Object.hasOwn(options, value);
  if (type === 'boolean') return typeof value === 'boolean';
  return typeof value === 'number' && Number.isInteger(value) && value >= min && value <= max;
}

function describeChange({ key, value }: AcceptedSetting): string {
  const { label = key, options } = findCatalogSetting(key) ?? {};
  if (typeof value === 'boolean') return `${label} → ${value ? '开启' : '关闭'}`;
  return `${label} → ${options?.[value] ?? value}`;
}
