/*
 * Builds a style sheet as one string when the module loads, out of the tokens and the finished
 * rules of the controls. Tables of names and values become one-property classes through `scale`,
 * while the layout and the small parts are templates with tokens filled in. Nothing is computed
 * later, so a theme can act only through the CSS variables inside the values. Among rules of equal
 * specificity the later one wins, which makes the order of the joined parts matter.
 */
import { ALERT_CSS, BUTTON_CSS, CARD_CSS, CHIP_CSS, INPUT_CSS, SPINNER_CSS } from './controlCss';
import { COLORS, DIVIDER, each, GROUND, hoverTint, PAPER, RADIUS, shadow, space, TEXT } from './tokens';

/** One class for each entry of the table, which sets one property. */
const scale = (prefix: string, property: string, values: Readonly<Record<string, string | number>>) =>
  each(Object.entries(values), ([name, value]) => `.pn-${prefix}-${name} { ${property}: ${value}; }`);

/**
 * Makes the table that `scale` reads: `spaces(0, 1)` gives `0` for step 0 and `var(--pn-spacing-1,
 * 8px)` for step 1, so `scale('m', 'margin', …)` writes `.pn-m-0` and `.pn-m-1`. The step is both
 * the end of the class name and the number of 8px units in the fallback.
 */
const spaces = (...steps: number[]) => Object.fromEntries(steps.map((step) => [step, space(step)]));

/**
 * The width classes must come after `.pn-container`: an element with `pn-container` and
 * `pn-container-sm` matches both rules, and only the order makes 600px win over 1200px. The gap
 * and column classes don't set `display`, so they need a flex or grid class beside them.
 */
const LAYOUT_CSS = `
.pn-reset { margin: 0; padding: 0; box-sizing: border-box; }
.pn-container { box-sizing: border-box; width: 100%; max-width: 1200px; margin: 0 auto; padding: ${space(3)}; }
${scale('container', 'max-width', { sm: '600px', md: '900px', lg: '1400px' })}
.pn-flex { display: flex; }
.pn-flex-column { display: flex; flex-direction: column; }
.pn-flex-center { display: flex; align-items: center; justify-content: center; }
.pn-flex-between { display: flex; align-items: center; justify-content: space-between; }
${scale('flex-gap', 'gap', spaces(1, 2, 3))}
.pn-grid { display: grid; }
${each([2, 3, 4], (count) => `.pn-grid-cols-${count} { grid-template-columns: repeat(${count}, 1fr); }`)}`;

/**
 * Variants follow their base, so `pn-badge-dot` can shrink a `pn-badge` from 20px to 8px. In the
 * dividers `border: none` has to stand before the single side, because the shorthand resets all
 * four.
 */
const SMALL_PARTS_CSS = `
.pn-badge {
  display: inline-flex; align-items: center; justify-content: center; box-sizing: border-box;
  min-width: 20px; height: 20px; padding: 0 6px; border-radius: 10px;
  background: ${COLORS.error.main}; color: white; font-size: 12px; font-weight: 600;
}
.pn-badge-dot { min-width: 8px; width: 8px; height: 8px; padding: 0; border-radius: 50%; }
.pn-divider { margin: ${space(2)} 0; border: none; border-top: 1px solid ${DIVIDER}; }
.pn-divider-vertical { height: 100%; margin: 0 ${space(2)}; border: none; border-left: 1px solid ${DIVIDER}; }
.pn-list { margin: 0; padding: 0; list-style: none; }
.pn-list-item { padding: ${space(2)}; border-bottom: 1px solid ${DIVIDER}; }
.pn-list-item:last-child { border-bottom: none; }
.pn-list-item:hover { background: ${hoverTint('rgba(0,0,0,0.04)')}; }
.pn-list-item-button { cursor: pointer; }`;

/** Last in the sheet, so that they win over the rules of a control. */
const ADJUSTMENTS = [
  scale('m', 'margin', spaces(0, 1, 2, 3, 4)),
  scale('p', 'padding', spaces(0, 1, 2, 3, 4)),
  scale('mt', 'margin-top', spaces(1, 2, 3)),
  scale('mb', 'margin-bottom', spaces(1, 2, 3)),
  scale('text', 'color', TEXT),
  scale('text', 'text-align', { center: 'center', left: 'left', right: 'right' }),
  scale('text', 'font-size', { xs: '12px', sm: '13px', base: '14px', lg: '16px', xl: '18px', '2xl': '24px' }),
  scale('font', 'font-weight', { bold: 700, semibold: 600, medium: 500, normal: 400 }),
  scale('bg', 'background-color', { default: GROUND, paper: PAPER }),
  `.pn-rounded { border-radius: ${RADIUS}; }`,
  scale('rounded', 'border-radius', { sm: '2px', lg: '8px', xl: '12px', full: '9999px' }),
  scale('shadow', 'box-shadow', {
    1: shadow(1, 0.1),
    2: shadow(2, 0.1),
    4: shadow(4, 0.15),
    8: shadow(8, 0.2),
  }),
  '.pn-hidden { display: none; }',
  '.pn-visible { display: block; }',
  scale('w', 'width', { full: '100%', auto: 'auto' }),
  scale('h', 'height', { full: '100%', auto: 'auto' }),
];

/** The classes with which a plugin's page can look like the program. */
export const PLUGIN_UTILITY_CSS = [
  LAYOUT_CSS,
  BUTTON_CSS,
  CARD_CSS,
  INPUT_CSS,
  CHIP_CSS,
  ALERT_CSS,
  SPINNER_CSS,
  SMALL_PARTS_CSS,
  ...ADJUSTMENTS,
].join('\n');
