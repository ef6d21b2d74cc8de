/*
 * Checks which signs begin a formula, and which are prices, variables, cells of a sheet or
 * escaped.
 */
import { expect, it } from 'vitest';
import { scanInlineMath } from './inlineMath';

it.each([
  ['$x$', 'x'],
  ['$a_b$ c', 'a_b'],
  ['\\(a b \\)', 'a b '],
  ['\\(`a`\\)', '`a`'],
  ['$a\\$b$', 'a\\$b'],
  ['$A1$', 'A1'],
  ['$P1+P2$', 'P1+P2'],
  ['$n$th', 'n'],
  ['$R^+$and', 'R^+'],
  ['$x=$____', 'x='],
  ['$|AB|$cm', '|AB|'],
])('finds the formula in %s', (text, latex) => {
  const formula = scanInlineMath(text, 0);
  expect(formula?.latex).toBe(latex);
  // The end lies just behind the closing sign: `$n$th` loses its `th` and leaves 3 characters.
  // Texts in `\(…\)` are formulas as a whole.
  expect(text.slice(0, formula?.end)).toBe(text.replace(/(?<=^\$.+\$)[^$]+$/, ''));
});

// The number is the index at which the scan starts, such as 6 for the first dollar of `costs $5
// and $6`.
it.each([
  ['costs $5 and $6', 6],
  ['$x$5', 0],
  ['\\$x$', 1],
  ['$ x$', 0],
  ['$x $', 0],
  ['$$x$$', 0],
  ['$$x$$', 1],
  ['$a\nb$', 0],
  ['$a`b$', 0],
  ['$a\\$', 0],
  ['=SUM($A$1:$B$5)', 7],
  ['=$A$1*2，其中$x$', 3],
  ['=A$1+$B1', 2],
  ['=SUM($AB12:$AC15)', 5],
  ['=SUM($A:$C)', 5],
  ['PATH=$JAVA_HOME/bin:$PATH', 5],
  ['$(pwd)/$(ls)', 0],
  ['$list[$i]', 0],
  ['f($x)+g($y)', 2],
  ['cat $a|$b', 4],
  ['\\(\\)', 0],
  ['\\\\(a\\)', 1],
  ['\\(a\nb\\)', 0],
])('finds none in %j at %i', (text, position) => {
  expect(scanInlineMath(text, position)).toBeUndefined();
});
