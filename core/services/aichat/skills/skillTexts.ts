import { readdirSync, readFileSync } from 'node:fs';
import { SDK_DOC } from '../../widgets/guide';
import { SKILL_FOLDER } from '../skillFolder';
import type { SkillId } from './skillTable';

const MAIN_TEXT = 'SKILL.md';

/** Texts that another part of the program keeps in its code and a skill hands on. They come last. */
export const CODE_DOCS: Partial<Record<SkillId, () => string>> = { widgets: () => SDK_DOC };

/** All that a skill tells the model: its main text, then the other texts of its folder. */
export function readSkillDocs(id: SkillId): string {
  const others = readdirSync(new URL(id, SKILL_FOLDER)).filter(
    (name) => name.endsWith('.md') && name !== MAIN_TEXT,
  );
  const texts = [MAIN_TEXT, ...others.sort()].map((name) => readText(id, name));
  const fromCode = CODE_DOCS[id];
  return (fromCode ? [...texts, fromCode()] : texts).join('\n\n');
}

export function readPrimitivesManual(): string {
  return readText('canvas', 'PRIMITIVES.md');
}

function readText(id: SkillId, name: string): string {
  return readFileSync(new URL(`${id}/${name}`, SKILL_FOLDER), 'utf8').trimEnd();
}
