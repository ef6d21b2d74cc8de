import { createHash } from 'node:crypto';
import { isRecord } from '../../../../common/isRecord';

// Every device, the phone too, compares its fingerprints with these. The very bytes that are hashed must stay.

/** A text as it is, anything else as its JSON with the keys in their given order. */
export function calculateHash(value: unknown): string {
  const text = typeof value === 'string' ? value : (JSON.stringify(value) ?? '');
  return createHash('md5').update(text, 'utf8').digest('hex');
}

/** A change time in the front matter is no change of the text. */
export function calculateMarkdownHash(text: unknown): string {
  if (typeof text !== 'string') return calculateHash('');
  const end = text.startsWith('---\n') ? text.indexOf('\n---', 4) : -1;
  if (end < 0) return calculateHash(text);
  const lines = text.slice(4, end).split('\n');
  const kept = lines.filter((line) => !line.trimStart().startsWith('updated_at:'));
  return calculateHash(`---\n${kept.join('\n')}${text.slice(end)}`);
}

export function calculateJsonHash(value: unknown, excludedKeys: readonly string[] = []): string {
  if (typeof value !== 'object' || value === null) return calculateHash('');
  // Thousands of todos take a while to copy.
  const kept = excludedKeys.length > 0 ? deepCloneWithoutKeys(value, excludedKeys) : value;
  return calculateHash(sortObjectKeys(kept));
}

/** Unlike that of a Markdown note, it covers the title. */
export function calculateWhiteboardHash(title: string, content: string): string {
  return calculateJsonHash({ title, content }, ['updated_at']);
}

/** Neither the order of the todos nor their change times count. */
export function calculateTodosHash(todos: unknown): string {
  const list = Array.isArray(todos) ? todos.filter(isRecord) : [];
  // One fixed language: the order must not depend on that of the computer.
  const { compare } = new Intl.Collator('en');
  const sorted = list.sort((a, b) => compare(String(a.id), String(b.id)));
  return calculateHash(`[${sorted.map(toHashedText).join(',')}]`);
}

/** A pass fingerprints several lists of thousands, and most of their todos are the same objects. */
const hashedTexts = new WeakMap<Record<string, unknown>, string>();

function toHashedText(todo: Record<string, unknown>): string {
  const known = hashedTexts.get(todo);
  if (known !== undefined) return known;
  const { updated_at: _time, db_id: _row, ...fields } = todo;
  const text = JSON.stringify(sortObjectKeys(fields));
  hashedTexts.set(todo, text);
  return text;
}

export function calculateSettingsHash(values: unknown): string {
  return calculateJsonHash(values);
}

/** Other texts stand in the index for a file whose content nobody knows. */
export function isFingerprint(text: string): boolean {
  return /^[0-9a-f]{32}$/i.test(text);
}

export function deepCloneWithoutKeys(value: unknown, keys: readonly string[]): unknown {
  return rebuild(value, (names) => names.filter((name) => !keys.includes(name)));
}

export function sortObjectKeys(value: unknown): unknown {
  return rebuild(value, (names) => names.sort());
}

function rebuild(value: unknown, chooseKeys: (names: string[]) => string[]): unknown {
  if (Array.isArray(value)) return value.map((item) => rebuild(item, chooseKeys));
  if (!isRecord(value)) return value;
  return Object.fromEntries(
    chooseKeys(Object.keys(value)).map((key) => [key, rebuild(value[key], chooseKeys)]),
  );
}
