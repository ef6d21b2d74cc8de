/*
 * Checks how a page is prepared for its frame, how a command's arguments are read, and what the
 * bridge leaves in a frame. The cases with a frame use a real `iframe` in the test document, and
 * the theme event goes to the main window, where the bridge listens.
 */
import { expect, it, vi } from 'vitest';
import { createAppTheme } from '../../theme/createAppTheme';
import { createZezarPlugin } from './createZezarPlugin';
import { injectUIBridge } from './injectUIBridge';
import { asPluginFrame } from './pluginFrame';
import { THEME_CHANGED } from './themeDescription';
import { prepareWindowDocument } from './windowDocument';

const BASE = '<base href="http://z/a/">';

// The last row has neither a head nor an `html` tag to take the base, and its address stands in
// plain text and not in an attribute, so it comes back unchanged.
it.each([
  ['<html><head></head>', `<html><head>\n${BASE}</head>`],
  ['<HTML lang="zh">$&', `<HTML lang="zh"><head>${BASE}</head>$&`],
  ['<p>app://plugin/p/a.js</p>', '<p>app://plugin/p/a.js</p>'],
])('prepares %s for its frame', (html, expected) => {
  expect(prepareWindowDocument(html, { origin: 'http://z', pathname: '/a/index.html' })).toBe(expected);
});

/**
 * The executor answers with its own arguments, so the result shows exactly what it was called
 * with.
 */
const ownPlugin = createZezarPlugin({ pluginId: 'own', manifest: null, executor: async (...args) => args });

// With two arguments the type of the second decides: a string makes them plugin and command,
// anything else command and payload. A null plugin falls back to the window's own.
it.each([
  [['run'], ['own', 'run', {}]],
  [
    ['other', 'run'],
    ['other', 'run', {}],
  ],
  [
    ['run', { a: 1 }],
    ['own', 'run', { a: 1 }],
  ],
  [
    [null, 'run', { a: 1 }],
    ['own', 'run', { a: 1 }],
  ],
])('reads the arguments %j of a command', async (args, expected) => {
  expect(await ownPlugin.executeCommand(...args)).toEqual(expected);
});

it('rejects a command that is not named', async () => {
  await expect(ownPlugin.executeCommand()).rejects.toThrow('缺少 commandId');
});

function openFrame() {
  const frame = asPluginFrame(document.body.appendChild(document.createElement('iframe')).contentWindow);
  if (!frame) throw new Error('No frame');
  return frame;
}

it('keeps the new theme in a window that has subscribed under the old one', () => {
  const frame = openFrame();
  const hear = vi.fn();
  // Subscribes through the first bridge object, which the next call replaces on the frame. The
  // listener must then apply the dark variables and not those of the theme it was made under.
  injectUIBridge(frame, createAppTheme('light'))?.onThemeChange(hear);
  const ui = injectUIBridge(frame, createAppTheme('dark'));
  window.dispatchEvent(new CustomEvent(THEME_CHANGED, { detail: 'dark' }));
  const { style } = frame.document.documentElement;
  expect(hear).toHaveBeenCalledWith('dark');
  expect(style.getPropertyValue('--pn-background-paper')).toBe(ui?.getTheme().colors.paper);
  expect(style.getPropertyValue('--pn-spacing-2')).toBe('16px');
  expect(frame.document.querySelectorAll('#Zezar-ui-styles')).toHaveLength(1);
});

it('keeps typed text and events while the attributes of a field change', () => {
  const frame = openFrame();
  injectUIBridge(frame, createAppTheme());
  const element = frame.document.body.appendChild(frame.document.createElement('pn-input'));
  // Fetched once, before the loop: if a changed attribute rebuilt the field, the second text would
  // go into a detached one and the check would fail.
  const field = element.shadowRoot?.querySelector('input');
  const hear = vi.fn();
  frame.document.addEventListener('pn-input', hear);
  for (const text of ['"<b>', '"<b>!']) {
    if (field) field.value = text;
    field?.dispatchEvent(new frame.CustomEvent('input'));
    element.toggleAttribute('error');
    expect(element.shadowRoot?.querySelector('input')?.value).toBe(text);
  }
  expect(hear).toHaveBeenCalledTimes(2);
});
