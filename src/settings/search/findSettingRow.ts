import { OTHER_LABELS } from './rowNames';

const ROWS = '[data-setting-label], .MuiListItem-root, .MuiFormControl-root';

/** The row, form field or heading that carries one of the names. A row comes before a section of the same name. */
export function findSettingRow(panel: Element, names: readonly string[]): Element | undefined {
  const found = [
    ...panel.querySelectorAll('[data-setting-label]'),
    ...panel.querySelectorAll(OTHER_LABELS),
  ].find((element) =>
    names.includes((element.getAttribute('data-setting-label') ?? element.textContent).trim()),
  );
  return found?.closest(ROWS) ?? found;
}
