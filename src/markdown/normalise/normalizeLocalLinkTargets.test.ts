/*
 * Pins how the targets of stored files and file addresses are rewritten, and which texts stay
 * untouched.
 */
import { expect, it } from 'vitest';
import { normalizeLocalLinkTargets } from './normalizeLocalLinkTargets';

// The $& in images/a$&.png has to come out literally, though String.replace would read it as a
// pattern in a replacement string.
it.each([
  ['![](images/a b.png)', '![](<images/a b.png>)'],
  ['![a\\]b](<images/a.png> "t")', '![a\\]b](images/a.png "t")'],
  ['[f](app:///attachments/x.pdf)', '[f](app://attachments/x.pdf)'],
  ['[d](file:///C:/a.pdf)', '[d](<file:///C:/a.pdf>)'],
  ['![](images/a \\(1\\).png "t)")', '![](images/a \\(1\\).png "t)")'],
  ['![](images/a\\(1\\).png) x)', '![](<images/a(1).png>) x)'],
  ["![](images/a (1).png 't')", "![](<images/a (1).png> 't')"],
  ['![](<images/a b.png> "t \\" )")', '![](<images/a b.png> "t \\" )")'],
  ['![](images/a b.png "t \\"u\\"")', '![](<images/a b.png> "t \\"u\\"")'],
  ['[f]\n(AUDIO/a.ogg)', '[f](AUDIO/a.ogg)'],
  ['[x] [f](images/a$&.png) [g](images/b c.png)', '[x] [f](images/a$&.png) [g](<images/b c.png>)'],
])('writes %j as %j', (text, normalized) => {
  expect(normalizeLocalLinkTargets(text)).toBe(normalized);
});

// In turn: another folder, no closing parenthesis, text behind the bracketed target, an escaped
// bracket, and no opening bracket.
it.each([
  '[w](notes/a b.md)',
  '![](images/a b.png',
  '![](<images/a b.png> x)',
  '\\[a](images/b c.png)',
  '](images/a b.png)',
])('leaves %s as it is', (text) => expect(normalizeLocalLinkTargets(text)).toBe(text));
