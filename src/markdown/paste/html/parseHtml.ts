/** Nothing in the content of a template loads or runs. */
export function parseHtml(html: string): HTMLTemplateElement {
  const template = document.createElement('template');
  template.innerHTML = html;
  removeNames(template.content);
  return template;
}

/** A field that is named `childNodes` or `remove` would hide that property of its form. In jsdom it doesn't. */
function removeNames(content: DocumentFragment): void {
  if (!content.querySelector('form')) return;
  for (const element of content.querySelectorAll('[name]:not(form), [id]:not(form)')) {
    element.removeAttribute('name');
    element.removeAttribute('id');
  }
}
