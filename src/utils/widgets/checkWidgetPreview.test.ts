/*
 * Drives the check through a host put into `probeHostRequest`, which answers each run at once with
 * a chosen result, so no widget has to load. The slot is shared by the module and emptied after
 * each test.
 */
import { afterEach, expect, it } from 'vitest';
import { checkWidgetPreview } from './checkWidgetPreview';
import { NOT_CHECKED } from './probeResultProblems';
import { type ProbeResult, probeHostRequest } from './widgetProbe';

/**
 * Lies on the tolerated side: an overflow of 8 is not above the limit of 8, and text keeps the
 * page from counting as blank.
 */
const health = { text: 2, elements: 1, height: 20, overflowX: 8, issues: [] };
/**
 * Without sizes both full runs are made, and a problem they share is told once.
 */
const BOTH = '[组件主页（full） 浅色 960px、组件主页（full） 深色 600px]';

afterEach(() => {
  probeHostRequest.current = null;
});

it.each<[Partial<ProbeResult>, string[]]>([
  [{}, []],
  [{ health: { ...health, text: 0, elements: 2 } }, ['白屏']],
  [{ health: null }, ['组件加载超时']],
  [{ health: null, errors: [{ message: '坏了' }, { message: '坏了' }] }, ['坏了']],
  [{ skipped: true }, ['预览检查不可用']],
])('runs that end with %j give %j', async (result, beginnings) => {
  probeHostRequest.current = ({ resolve }) => resolve({ errors: [], health, ...result });
  expect(await checkWidgetPreview('draft')).toEqual(
    beginnings.map((text) => ({ message: expect.stringContaining(`${BOTH} ${text}`) })),
  );
});

it.each([1, 4])('a check that is aborted in run %i has not passed, and runs no more', async (last) => {
  const controller = new AbortController();
  const runs: string[] = [];
  probeHostRequest.current = ({ viewport, resolve }) => {
    // `push` returns the new length, so the abort falls into run `last`, whose healthy result must
    // not count.
    if (runs.push(`${viewport.theme} ${viewport.width}`) === last) controller.abort();
    resolve({ errors: [], health });
  };
  expect(await checkWidgetPreview('draft', ['compact', 'medium'], controller.signal)).toEqual([NOT_CHECKED]);
  expect(runs).toEqual(['light 480', 'dark 480', 'light 320', 'dark 320'].slice(0, last));
});
