import { isRecord } from '../../../../../common/isRecord';

const query = new URLSearchParams(location.search);

/** What the address tells, until the page has told the rest. It is changed in place. */
export const env: { maxHeight?: number } & ReturnType<typeof readAddress> = readAddress();

export function applyEnv(next: unknown): void {
  const { vars, ...fields } = isRecord(next) ? next : {};
  Object.assign(env, fields);
  const root = document.documentElement;
  Object.assign(root.dataset, { theme: env.theme, size: env.size, surface: env.surface });

  // A card that becomes solid again no longer names the variables that made it see-through.
  for (const name of hostVariables) root.style.removeProperty(name);
  const variables = Object.entries(isRecord(vars) ? vars : {});
  for (const [name, value] of variables) root.style.setProperty(name, String(value));
  hostVariables = variables.map(([name]) => name);
}

let hostVariables: readonly string[] = [];

function readAddress() {
  return {
    instanceId: query.get('instance') ?? '',
    instanceName: '',
    size: query.get('size') || 'medium',
    surface: query.get('surface') || 'note',
    theme: query.get('theme') === 'dark' ? 'dark' : 'light',
    locale: query.get('locale') || 'zh-CN',
    draft: query.get('draft') === '1',
  };
}
