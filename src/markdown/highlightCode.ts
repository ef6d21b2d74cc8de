import highlighter from 'highlight.js/lib/common';

/** Answers HTML, or "" for code that is to be shown plain. */
export function highlightCode(code: string, language: string): string {
  if (!language || !highlighter.getLanguage(language)) return '';
  try {
    return highlighter.highlight(code, { language, ignoreIllegals: true }).value;
  } catch (error) {
    console.error('代码高亮失败:', error);
    return '';
  }
}
