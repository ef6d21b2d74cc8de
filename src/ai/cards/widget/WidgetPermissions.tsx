import type { WidgetPermission } from '../../../../common/types/widgets/widget';
import { BulletList, CardLine } from '../parts/cardParts';

const ABILITIES: Readonly<Record<WidgetPermission, string>> = {
  'notes:read': '读取你的所有笔记，包括全文',
  'notes:write': '新建笔记，改写你的任何笔记',
  'todos:read': '读取你的所有待办',
  'todos:write': '新建待办，修改你的任何待办',
  'ai:complete': '调用 AI，每天有额度',
  'net:fetch': '访问网络，每个网站会先问你',
  notify: '发送通知和提醒',
  files: '打开和保存你选择的文件',
  'clipboard:write': '写入剪贴板',
};

/**
 * Typed as a set of unknown so that has() accepts the plain string keys that Object.entries gives.
 */
const WRITING: ReadonlySet<unknown> = new Set<WidgetPermission>(['notes:write', 'todos:write']);

/** What a widget may do from the moment of the yes on. */
export function WidgetPermissions({ permissions }: { readonly permissions: unknown }) {
  // The value is unknown at this point; when it is not an array it counts as empty, and nothing is
  // drawn.
  const granted = Array.isArray(permissions) ? permissions : [];
  const abilities = Object.entries(ABILITIES).filter(([permission]) => granted.includes(permission));
  if (abilities.length === 0) return null;
  return (
    <div>
      <CardLine>确认后，这个组件可以：</CardLine>
      <BulletList
        items={abilities.map(([permission, ability]) =>
          WRITING.has(permission) ? <CardLine tone="warning">{ability}</CardLine> : ability,
        )}
      />
    </div>
  );
}
