import { hasSelection } from './inPage.js';
import { isOutdated } from './renewal.js';
import { askZezar, explain, pair, Refusal } from './server.js';
import { suggestTags, writeTags } from './tagField.js';

const forms = {
  pairing: find('pairing', HTMLFormElement),
  clipping: find('clipping', HTMLFormElement),
  retry: find('retry', HTMLFormElement),
};
const code = find('code', HTMLInputElement);
const title = find('title', HTMLInputElement);
const tags = find('tags', HTMLInputElement);
const selection = find('selection', HTMLInputElement);
const [tab] = await chrome.tabs.query({ active: true, currentWindow: true });
let isClipping = false;
const tabId = /^https?:/.test(tab?.url ?? '') ? tab?.id : undefined;

// That closes the popup and ends the worker, so it waits until nobody needs either.
if (await isOutdated()) addEventListener('pagehide', () => isClipping || chrome.runtime.reload());

onSubmit(forms.retry, open);
onSubmit(forms.clipping, clip);
onSubmit(forms.pairing, async () => {
  await pair(code.value.replace(/\s/g, ''));
  code.value = '';
  await open();
});
await open().catch((error) => report(explain(error)));

async function open() {
  /** @type {{ defaultTags: string[], tags: string[] }} */
  const targets = await askZezar('/v1/targets');
  if (tabId === undefined) {
    show(undefined);
    return report({ tone: 'notice', text: '已连接 Zezar。这个页面不能剪藏，请打开一个网页。' });
  }
  const [frame] = await chrome.scripting.executeScript({ target: { tabId }, func: hasSelection, args: [] });
  selection.disabled = !frame?.result;
  if (frame?.result) selection.checked = true;
  title.defaultValue = tab?.title ?? '';
  tags.value ||= writeTags(targets.defaultTags);
  suggestTags(tags, find('suggestions', HTMLElement), targets.tags);
  show(forms.clipping);
  report({ tone: 'notice', text: '' });
  find('clip', HTMLButtonElement).focus();
}

async function clip() {
  if (tabId === undefined) throw new Refusal('这个页面不能剪藏。');
  const chosen = new FormData(forms.clipping).get('kind');
  const kind = chosen === 'selection' || chosen === 'bookmark' ? chosen : 'article';
  report({ tone: 'notice', text: '正在剪藏…' });
  // The tab also names the site. What the page itself says is better, unless the user has written another title.
  const written = title.value === title.defaultValue ? '' : title.value.trim();
  isClipping = true;
  report(await chrome.runtime.sendMessage({ tabId, kind, title: written, tags: tags.value }));
  isClipping = false;
}

/** @param {Outcome} outcome */
function report(outcome) {
  // Before the first pairing nothing has gone wrong.
  const tone = outcome.code === 'UNAUTHORIZED' ? 'notice' : outcome.tone;
  Object.assign(find('status', HTMLElement), { textContent: outcome.text, className: tone });
  if (outcome.code === 'NOT_RUNNING') show(forms.retry);
  if (outcome.code !== 'UNAUTHORIZED') return;
  show(forms.pairing);
  code.focus();
}

/** @param {HTMLFormElement | undefined} shown */
function show(shown) {
  for (const form of Object.values(forms)) form.hidden = form !== shown;
}

/**
 * @param {HTMLFormElement} form
 * @param {() => Promise<void>} act
 */
function onSubmit(form, act) {
  form.addEventListener('submit', async (event) => {
    event.preventDefault();
    event.submitter?.toggleAttribute('disabled', true);
    await act().catch((error) => report(explain(error)));
    event.submitter?.toggleAttribute('disabled', false);
  });
}

/**
 * @template {HTMLElement} Found
 * @param {string} id
 * @param {new () => Found} type
 */
function find(id, type) {
  const element = document.getElementById(id);
  if (!(element instanceof type)) throw new Error(`The popup has no #${id}`);
  return element;
}
