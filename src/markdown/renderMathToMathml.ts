import temml from 'temml';
import { escapeMarkup } from './escapeMarkup';
import './mathFont.css';

/**
 * On its own the kit puts beside letters what `\overset` has, and beside names of functions what `\underset` has. Letters
 * under `\stackrel` would be one sign, which Chromium draws as a column. A label would become an id on the page, and the
 * place where `\pmod` may break its line a new row.
 */
const COMMANDS = temml.definePreamble(
  String.raw`\let\kit@underset\underset
    \def\underset#1#2{\kit@underset{#1}{\mathinner{#2{}}}}
    \let\kit@stackrel\stackrel
    \def\stackrel#1#2{\kit@stackrel{#1}{\mathinner{#2{}}}}
    \let\overset\stackrel
    \def\label#1{}
    \def\allowbreak{}`,
);

/** Notes are drawn anew while one types in them, mostly with the same formulas. */
const typeset = new Map<string, string>();
const REMEMBERED = { formulas: 500, length: 2000 } as const;

/** Shows what is wrong in the place of a formula that can't be read. */
export function renderMathToMathml(latex: string, display: boolean): string {
  const key = `${display}:${latex}`;
  const known = typeset.get(key);
  if (known !== undefined) return known;
  const mathml = typesetFormula(latex, display);
  if (latex.length <= REMEMBERED.length) {
    if (typeset.size >= REMEMBERED.formulas) typeset.clear();
    typeset.set(key, mathml);
  }
  return mathml;
}

function typesetFormula(latex: string, displayMode: boolean): string {
  try {
    const mathml = temml.renderToString(latex, {
      displayMode,
      annotate: true,
      throwOnError: false,
      trust: false,
      strict: false,
      // A formula could change them for the next.
      macros: { ...COMMANDS },
      maxExpand: 1000,
      maxSize: [20, 20],
      // The kit's own red is hard to read in the dark.
      errorColor: '#d14343',
    });
    // Otherwise it is a report in English.
    if (mathml.startsWith('<math')) return complete(mathml);
  } catch {
    // So end some mistakes, such as `x^`.
  }
  return `<code class="math-error">${escapeMarkup(latex)}</code>`;
}

/** The room that the kit leaves above some low letters. */
const LOW_ROOT = '<mspace width="0pt" height="0.5em"></mspace>';
/** As much as a number takes. */
const ROOT = '<mspace width="0pt" height="0.65em"></mspace>';

/** What the kit leaves to browsers and fonts that can do more. */
function complete(mathml: string): string {
  return (
    mathml
      // The styles put the rows of a formula below each other.
      .replaceAll('<mo></mo>', (sign, at) => (isInRow(mathml.slice(0, at)) ? '</mrow><mrow>' : sign))
      // Chromium lets the sign of a low root hang below the line. With this it stands as that of a number.
      .replaceAll(LOW_ROOT, ROOT)
      .replaceAll('</msqrt>', `${ROOT}</msqrt>`)
      // In the font only the arrow that is made for the place above letters becomes as long as they are.
      .replaceAll('math-depth:0;">→</mo></mover>', 'math-depth:0;">\u20d7</mo></mover>')
  );
}

/** Whether nothing is open but `math`, `semantics` and `mrow`. */
function isInRow(before: string): boolean {
  return before.split(/<\w/).length - before.split('</').length === 3;
}
