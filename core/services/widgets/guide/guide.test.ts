/*
 * Keeps the guide in step with the program it describes. The finished text is compared with the
 * skill that delivers it, the manifest parser, the table of calls and the base style sheet, so a
 * change on one side alone fails here.
 */
import { readFileSync } from 'node:fs';
import { expect, it } from 'vitest';
import { readSkillDocs } from '../../aichat/skills/skillTexts';
import { CALLS } from '../calls/handleCall';
import { parseManifest } from '../manifest';
import { SDK_DOC } from '.';

it('is the end of what the widgets skill tells', () => {
  expect(readSkillDocs('widgets').endsWith(`\n\n${SDK_DOC}`)).toBe(true);
});

it('shows a manifest that can be read', () => {
  expect(parseManifest(SDK_DOC)).toMatchObject({ error: null, manifest: { icon: 'book', libs: ['preact'] } });
});

// A call counts as taught only if written as zezar.name( with its bracket. data, ui and on are
// left out on both sides of the comparison.
it('teaches every call of the core, and none that it lacks', () => {
  const isOfCore = (method: string) => !/^(data|ui)\./.test(method) && method !== 'on';
  const taught = Array.from(SDK_DOC.matchAll(/zezar\.([\w.]+)\(/g), ([, method = '']) => method);
  expect(new Set(taught.filter(isOfCore))).toEqual(new Set([...CALLS.keys()].filter(isOfCore)));
});

it('names only variables and classes that the base style sheet has', () => {
  const styles = readFileSync(new URL('../runtime/base.css', import.meta.url), 'utf8');
  const named = Array.from(SDK_DOC.matchAll(/(--)?pe-[\w-]+/g), ([name]) => name);
  // Guards the check below, which would also pass if the pattern found no names at all.
  expect(named).toContain('pe-card');
  expect(named.filter((name) => !new RegExp(`[ .]${name}[:, ]`).test(styles))).toEqual([]);
});
