import { findPart, PARTS } from './componentParts';
import { oncePerFrame } from './oncePerFrame';

/** What the component shows in English in whatever language. What else its Chinese lacks is added by the build. */
const WHITEBOARD_TEXT_OVERRIDES = [
  { english: 'transparent', chinese: '透明' },
  { english: 'Hand-drawn', chinese: '手写' },
  { english: 'Normal', chinese: '普通' },
  { english: 'Code', chinese: '代码' },
  { english: 'arrowhead_start', chinese: '起点' },
  { english: 'arrowhead_end', chinese: '终点' },
  { english: 'Canvas', chinese: '网格' },
  { english: 'Grid step', chinese: '网格间距' },
  { english: 'Generate', chinese: '生成' },
] as const;

/** Goes on with what the component shows later. Answers how to end it. */
export function keepTranslated(root: HTMLElement, language: string): () => void {
  const translation = oncePerFrame(() => translateDrawingTexts(root, language));
  const observer = new MutationObserver(translation.request);
  observer.observe(root, { childList: true, subtree: true });
  translation.request();
  return () => {
    observer.disconnect();
    translation.cancel();
  };
}

function translateDrawingTexts(root: HTMLElement, language: string): void {
  const [from, to] =
    language === 'zh-CN' ? (['english', 'chinese'] as const) : (['chinese', 'english'] as const);
  const translate = (node: Node | null) => {
    const row = WHITEBOARD_TEXT_OVERRIDES.find((texts) => texts[from] === node?.nodeValue);
    if (node && row) node.nodeValue = row[to];
  };
  // The component shows nothing but a picture on it.
  findPart(root, 'menuButton')?.setAttribute('aria-label', language === 'zh-CN' ? '菜单' : 'Menu');
  for (const element of root.querySelectorAll('[aria-label], [title]')) {
    translate(element.getAttributeNode('aria-label'));
    translate(element.getAttributeNode('title'));
  }
  // The browser gives the component names of fonts in quotes when they have a space.
  for (const { firstChild: name } of root.querySelectorAll(
    '.dropdown-menu-item__text[style*="font-family"]',
  )) {
    if (name?.nodeValue) name.nodeValue = name.nodeValue.replaceAll('"', '');
  }
  // A note's address tells nobody where it leads.
  const toNote = root.querySelector('.excalidraw-hyperlinkContainer-link[href^="app://note/"]')?.firstChild;
  if (toNote) toNote.nodeValue = language === 'zh-CN' ? '打开笔记' : 'Open note';
  // Elsewhere a text may be the user's own.
  for (const part of root.querySelectorAll(`${PARTS.statistics}, .App-toolbar__extra-tools-dropdown`)) {
    const texts = document.createTreeWalker(part, NodeFilter.SHOW_TEXT);
    while (texts.nextNode()) translate(texts.currentNode);
  }
}
