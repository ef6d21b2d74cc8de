/*
 * Takes one measurement of the document as it is laid out now: the amount of visible text, the
 * size, and the texts that are hard to read. For the last of these, elements are narrowed down to
 * those that show text of their own, each gives its complaints, and the joined list is freed of
 * repeats and cut.
 */
import { MAX_LAYOUT_ISSUES, type WidgetHealth } from '../../../../../common/widgetFrame/messages';
import { measureContrast } from './contrast';

const INSPECTED_ELEMENTS = 200;
const LABEL_LENGTH = 24;
const SMALLEST_FONT_PX = 10;
const LARGE_FONT_PX = 24;
const TOLERATED_CLIP_PX = 4;

/** What the preview check judges a widget by. */
export function measureHealth(): WidgetHealth {
  const { documentElement: root, body } = document;
  const elements = [...(body?.querySelectorAll('*') ?? [])];
  return {
    // biome-ignore lint/performance/useDomNodeTextContent: only what is shown counts, and no script's text
    text: body?.innerText.trim().length ?? 0,
    elements: elements.length,
    height: root.scrollHeight,
    overflowX: Math.max(0, root.scrollWidth - root.clientWidth),
    issues: inspectLayout(elements),
  };
}

function inspectLayout(elements: readonly Element[]): readonly string[] {
  // The cut comes before the filter, so elements without text use up the 200 as well.
  const issues = elements.slice(0, INSPECTED_ELEMENTS).filter(showsText).flatMap(inspectText);
  // Repeats go first, so that ten equal rows with the same fault take one place of the limit.
  return [...new Set(issues)].slice(0, MAX_LAYOUT_ISSUES);
}

/** Drawings, formulas, controls that are off and what is hidden need not be readable. */
function showsText(element: Element): boolean {
  return (
    element instanceof HTMLElement &&
    element.childElementCount === 0 &&
    element.textContent.trim() !== '' &&
    !element.closest(':disabled, [aria-hidden="true"]') &&
    element.getClientRects().length > 0 &&
    element.checkVisibility({ checkOpacity: true, checkVisibilityCSS: true })
  );
}

function inspectText(element: Element): readonly string[] {
  const style = getComputedStyle(element);
  const label = element.textContent.trim().slice(0, LABEL_LENGTH);
  const fontSize = Number.parseFloat(style.fontSize);
  const contrast = measureContrast(element);
  // Large text needs less contrast: at a contrast of 4, a text of 16 px is reported and one of 24
  // px is not.
  const neededContrast = fontSize >= LARGE_FONT_PX ? 3 : 4.5;
  return [
    ...(fontSize < SMALLEST_FONT_PX ? [`文字过小：${label}`] : []),
    ...(isClipped(element, style) ? [`文字被裁切：${label}`] : []),
    ...(contrast !== undefined && contrast < neededContrast ? [`文字对比度不足：${label}`] : []),
  ];
}

/**
 * Looks at the width only. A text 104 px wide in a box of 100 px passes, one of 105 px is clipped.
 */
function isClipped(element: Element, style: CSSStyleDeclaration): boolean {
  const isShortenedOnPurpose = style.textOverflow === 'ellipsis' || Number(style.webkitLineClamp) > 0;
  return (
    !isShortenedOnPurpose &&
    ['hidden', 'clip'].includes(style.overflowX) &&
    element.scrollWidth - element.clientWidth > TOLERATED_CLIP_PX
  );
}
