/** HTML may break its lines anywhere, as office programs do, and shows a blank there unless a style keeps the break. */
export function unwrapLines(parent: Node, keepsLines = false): void {
  for (const child of parent.childNodes) {
    if (child instanceof Element) {
      unwrapLines(child, readStyle(child) ?? keepsLines);
    } else if (child instanceof Text && !keepsLines) {
      child.data = child.data.replace(/[\r\n]+/g, ' ');
    }
  }
}

/** Nothing when the element leaves it to its surroundings. */
function readStyle(element: Element): boolean | undefined {
  if (element.localName === 'pre') return true;
  const value = /white-space(?:-collapse)?:\s*([\w-]+)/.exec(element.getAttribute('style') ?? '')?.[1];
  return value === undefined ? undefined : /^(pre|break-spaces)/.test(value);
}
