interface Element<Self, Child> {
  readonly childNodes: ArrayLike<Child>;
  getAttribute(name: string): string | null;
  setAttribute(name: string, value: string): void;
  matches(selector: string): boolean;
  append(...nodes: (Child | Self)[]): void;
  replaceWith(...nodes: Self[]): void;
}

/** Notes programs export the box of a task as an empty part, or only its state as a style. Here it becomes a field again. */
export function restoreTasks<Self extends Element<Self, Child>, Child>(
  page: { querySelectorAll(selector: string): ArrayLike<Self> },
  create: (tag: 'input') => Self,
): void {
  const createBox = (isTicked: boolean) => {
    const box = create('input');
    box.setAttribute('type', 'checkbox');
    if (isTicked) box.setAttribute('checked', '');
    return box;
  };
  for (const drawn of Array.from(page.querySelectorAll('li > :is(.checkbox-on, .checkbox-off):empty'))) {
    drawn.replaceWith(createBox(drawn.matches('.checkbox-on')));
  }
  for (const item of Array.from(page.querySelectorAll('li[style*="-checked:"]'))) {
    const isTicked = /-checked:\s*true/.test(item.getAttribute('style') ?? '');
    item.append(createBox(isTicked), ...Array.from(item.childNodes));
  }
}
