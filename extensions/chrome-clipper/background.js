import { readPage, showNotice } from './inPage.js';
import { noteVersion } from './renewal.js';
import { askZezar, explain, Refusal } from './server.js';

const KEEP_AWAKE_MS = 20_000;

chrome.runtime.onInstalled.addListener(() => {
  void noteVersion();
  chrome.contextMenus.create({
    id: 'clip',
    title: '剪藏到 Zezar',
    contexts: ['page', 'selection', 'link', 'image'],
    documentUrlPatterns: ['http://*/*', 'https://*/*'],
  });
});

chrome.contextMenus.onClicked.addListener(async ({ selectionText, frameId }, tab) => {
  if (tab?.id === undefined) return;
  const tabId = tab.id;
  await tell(tabId, { tone: 'notice', text: '正在剪藏…' });
  const selection = selectionText ? { text: selectionText, frameId } : undefined;
  const outcome = await clip({ tabId, kind: selection ? 'selection' : 'article', selection });
  const advice = outcome.code === 'UNAUTHORIZED' ? '点工具栏的 Zezar 图标，输入配对码。' : '';
  await tell(tabId, { ...outcome, text: outcome.text + advice });
});

// The popup leaves the work here, so that closing it cuts nothing off.
chrome.runtime.onMessage.addListener((order, _sender, answer) => {
  void clip(order).then(answer);
  return true;
});

/**
 * @param {ClipOrder} order
 * @returns {Promise<Outcome>}
 */
async function clip({ title, tags, ...wanted }) {
  // The browser ends a worker that is silent for half a minute, and many pictures take longer.
  const timer = setInterval(() => chrome.runtime.getPlatformInfo(), KEEP_AWAKE_MS);
  try {
    const page = await read(wanted);
    const target = { tags, replacesDefaultTags: tags !== undefined };
    /** @type {import('../../common/types/plugins/clip').ClipResult} */
    const saved = await askZezar('/v1/clip', { ...page, title: title || page.title, target });
    if (saved.duplicate) return { tone: 'notice', text: `这个网页已经剪藏过：${saved.title}` };
    const missing = saved.images.total - saved.images.localized;
    return {
      tone: 'success',
      text: `已剪藏：${saved.title}${missing ? `（${missing} 张图片未能保存）` : ''}`,
    };
  } catch (error) {
    return explain(error);
  } finally {
    clearInterval(timer);
  }
}

/** @param {ClipOrder} order */
async function read({ tabId, kind, selection }) {
  const page = await readFrame({ tabId }, kind);
  if (!page) throw new Refusal('无法读取这个页面。');
  const html = selection ? await readSelection(tabId, selection) : page.html;
  if (kind === 'bookmark' || html) return { ...page, html };
  throw new Refusal(
    kind === 'selection' ? '请先在网页上选中内容。' : '没有识别到正文，可以剪藏选中的内容，或保存为书签。',
  );
}

/**
 * Frames of other sites are closed to the extension, and a text field has no elements: then only the words are left.
 *
 * @param {number} tabId
 * @param {ClickedSelection} selection
 */
async function readSelection(tabId, { text, frameId = 0 }) {
  const part = await readFrame({ tabId, frameIds: [frameId] }, 'selection').catch(() => null);
  return part?.html || text.replace(/[<&]/g, (mark) => `&#${mark.charCodeAt(0)};`);
}

/**
 * @param {chrome.Target} target
 * @param {ClipKind} kind
 */
async function readFrame(target, kind) {
  const files = ['vendor/Readability.js', 'vendor/extractArticle.js', 'pictures.js'];
  await chrome.scripting.executeScript({ target, files });
  const [frame] = await chrome.scripting.executeScript({ target, func: readPage, args: [kind] });
  return frame?.result;
}

/**
 * @param {number} tabId
 * @param {Outcome} outcome
 */
async function tell(tabId, outcome) {
  await chrome.scripting
    .executeScript({ target: { tabId }, func: showNotice, args: [outcome] })
    .catch((error) => console.warn('The page is gone or closed to extensions:', error));
}
