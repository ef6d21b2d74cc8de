/*
 * Checks that letters in LaTeX style commands come out as the Unicode characters of that style.
 */
import { expect, it } from 'vitest';
import { renderMathToMathml } from './renderMathToMathml';

it.each([
  [String.raw`\mathbb{RA1}`, 'ℝ𝔸𝟙'],
  [String.raw`\mathcal{AL}\mathfrak{gH}`, '𝒜ℒ𝔤ℌ'],
  [String.raw`\mathbf{x2\Omega}\boldsymbol{\alpha\phi}`, '𝐱𝟐𝛀𝜶𝝓'],
  [String.raw`\mathsf{A}\mathtt{z}\mathrm{d}`, '𝖠𝚣d'],
  [String.raw`\textbf{a中<}`, '𝐚中&lt;'],
])('writes the letters of %s', (latex, letters) => {
  // An annotation goes together with its content, other tags go alone, so just the letters remain.
  const shown = renderMathToMathml(latex, false).replace(/<annotation.*<\/annotation>|<[^>]*>/g, '');
  expect(shown).toBe(letters);
});
