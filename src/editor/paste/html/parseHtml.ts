/** Nothing in the content of a template loads or runs. */
export function parseHtml(html: string): HTMLTemplateElement {
  const template = document.createElement('template');
  template.innerHTML = html;
  return template;
}
