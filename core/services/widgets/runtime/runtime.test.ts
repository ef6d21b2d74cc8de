import { expect, it } from 'vitest';
import { readRuntimeAsset } from './runtimeAssets';
import { buildWidgetDocument } from './widgetDocument';

it.each([
  ['<!DOCTYPE html>\n<html><head><script>a</script></head></html>', '<!DOCTYPE html>'],
  ['<script>a</script><header>$&</header>', '<!doctype html>'],
  ['<!-- <head> --><script>a</script>\n<!doctype html><head></head>', '<!doctype html>'],
])('the runtime comes first in %j, on no line of its own', (code, doctype) => {
  const document = buildWidgetDocument(code);
  expect(document.startsWith(doctype)).toBe(true);
  expect(document.endsWith(code.replace(/^<!DOCTYPE html>/, ''))).toBe(true);
  expect(/<script[^>]*>/.exec(document)?.[0]).toBe('<script crossorigin src="/app/widget-runtime/sdk.js">');
  expect(document.split('\n')).toHaveLength(code.split('\n').length);
});

it.each(['../main.js', 'lib/', 'lib/other.js', ''])('%j is no asset', (name) => {
  expect(readRuntimeAsset(name)).toBeNull();
});
