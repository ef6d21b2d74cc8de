/**
 * The boxes of forms in Wingdings, as Unicode has them and as older files do. Few fonts show either, and then a tick reads
 * as none.
 */
const BOXES = [
  { shown: '☑', written: /[🗹\uf0fe]/gu },
  { shown: '☒', written: /[🗵🗷\uf0fd]/gu },
  { shown: '☐', written: /[🞎🞏🞐\uf0a8\uf06f]/gu },
] as const;

export function showBoxes(text: string): string {
  return BOXES.reduce((changed, { shown, written }) => changed.replace(written, shown), text);
}
