import { isRecord } from '../../../../common/isRecord';

type Fields = Readonly<Record<string, unknown>>;

const TEXTS = ['title', 'tooltip', 'description', 'shortDescription', 'minAppVersion', 'icon'];

/**
 * A manifest without those of its shown texts that are something else, such as a table by language. Drawing one would
 * bring down the window, and with it the switch that turns the plugin off.
 */
export function dropUnreadableTexts(manifest: unknown): unknown {
  if (!isRecord(manifest)) return manifest;
  const { author, categories, commands, capabilities } = manifest;
  return {
    ...keepTexts(manifest, TEXTS),
    ...(isRecord(author) && { author: keepTexts(author, ['name']) }),
    ...(typeof categories === 'object' && { categories: [categories].flat().filter(isText) }),
    ...(Array.isArray(commands) && { commands: cleanEntries(commands) }),
    ...(isRecord(capabilities) &&
      Array.isArray(capabilities.views) && {
        capabilities: { ...capabilities, views: cleanEntries(capabilities.views) },
      }),
  };
}

function cleanEntries(entries: readonly unknown[]): Fields[] {
  return entries.filter(isRecord).map((entry) => keepTexts(entry, ['id', ...TEXTS]));
}

function keepTexts(fields: Fields, names: readonly string[]): Fields {
  return Object.fromEntries(
    Object.entries(fields).filter(([name, value]) => !names.includes(name) || isText(value)),
  );
}

function isText(value: unknown): boolean {
  return typeof value === 'string';
}
