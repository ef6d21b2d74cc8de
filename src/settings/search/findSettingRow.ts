import { OTHER_LABELS } from './rowNames';

const ROWS = '[data-setting-label], .MuiListItem-root, .MuiFormControl-root';

/** The row, form field or heading that carries the label. A row comes before a section of the same name. */
export function findSettingRow(panel: Element, label: string): Element | undefined {
  const found = [
    ...panel.querySelectorAll('[data-setting-label]'),
    ...panel.querySelectorAll(OTHER_LABELS),
  ].find((element) => (element.getAttribute('data-setting-label') ?? element.textContent).trim() === label);
  return found?.closest(ROWS) ?? found;
}
