// Stands in until its readers ask `common/html`.
import type { HtmlElement } from '../../htmlToMarkdown/dom';

export { unwrap } from '../../../../common/html/dom';
export type Root = Pick<HtmlElement, 'querySelector' | 'querySelectorAll'>;
