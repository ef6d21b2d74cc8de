import { lowlight } from '../../schema/codeBlock';

/** Only those that are spelled otherwise than with a capital first letter. */
const LABELS: ReadonlyMap<string, string> = new Map([
  ['js', 'JavaScript'],
  ['javascript', 'JavaScript'],
  ['ts', 'TypeScript'],
  ['typescript', 'TypeScript'],
  ['py', 'Python'],
  ['rb', 'Ruby'],
  ['cpp', 'C++'],
  ['csharp', 'C#'],
  ['md', 'Markdown'],
  ...['jsx', 'tsx', 'php', 'sql', 'json', 'yaml', 'xml', 'html', 'css', 'scss'].map(
    (id) => [id, id.toUpperCase()] as const,
  ),
]);

export function languageLabel(id: string | null): string {
  if (!id) return '纯文本';
  return LABELS.get(id) ?? id.charAt(0).toUpperCase() + id.slice(1);
}

/** The highlighter's languages, and the block's own, which may be a short name such as "js". */
export function findLanguages(filter: string, current: string | null): string[] {
  const wanted = filter.trim().toLowerCase();
  return [...new Set([...lowlight.listLanguages(), ...(current ? [current] : [])])]
    .sort()
    .filter((id) => [id, languageLabel(id)].some((name) => name.toLowerCase().includes(wanted)));
}
