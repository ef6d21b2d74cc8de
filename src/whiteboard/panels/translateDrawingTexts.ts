/** What the component's own Chinese lacks. */
const WHITEBOARD_TEXT_OVERRIDES = [
  { english: 'Toggle grid', chinese: '显示网格' },
  { english: 'Canvas & Shape properties', chinese: '画布与图形属性' },
] as const;

export function translateDrawingTexts(root: HTMLElement, language: string): void {
  const translate = (node: Node | null) => {
    const before = node?.nodeValue;
    if (!node || !before) return;
    const after = WHITEBOARD_TEXT_OVERRIDES.reduce(
      (text, { english, chinese }) =>
        language === 'zh-CN' ? text.replaceAll(english, chinese) : text.replaceAll(chinese, english),
      before,
    );
    if (after !== before) node.nodeValue = after;
  };
  const texts = document.createTreeWalker(root, NodeFilter.SHOW_TEXT);
  while (texts.nextNode()) translate(texts.currentNode);
  for (const element of root.querySelectorAll('[aria-label], [title]')) {
    translate(element.getAttributeNode('aria-label'));
    translate(element.getAttributeNode('title'));
  }
}
