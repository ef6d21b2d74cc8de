/** What scrolls the text of a note, in whichever view it is shown. Nothing while all of it fits. */
export function findScrollElement(editor: Element): Element | undefined {
  const candidates = [
    ...editor.querySelectorAll('[data-zezar-scroll-source]'),
    // Some text areas bring a hidden twin that measures them.
    ...editor.querySelectorAll('textarea:not([aria-hidden])'),
    ...surroundings(editor.querySelector('.ProseMirror'), editor.parentElement),
  ];
  return candidates.find((element) => element.scrollHeight > element.clientHeight);
}

function surroundings(element: Element | null, outermost: Element | null): Element[] {
  const ancestors: Element[] = [];
  for (let outer = element?.parentElement; outer; outer = outer.parentElement) {
    ancestors.push(outer);
    if (outer === outermost) break;
  }
  return ancestors;
}
