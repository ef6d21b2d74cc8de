/*
 * Renders a deletable primary chip, once plain and once clickable, and checks that its delete icon
 * has the same computed colour as its label.
 */
import Chip from '@mui/material/Chip';
import { expect, it } from 'vitest';
import { renderInPage } from '../renderInPage';

it.each([
  ['', undefined],
  ['clickable ', () => {}],
])('draws the delete icon of a %sprimary chip as clearly as its text', (_kind, onClick) => {
  const { container } = renderInPage(
    <Chip color="primary" label="旅行" onClick={onClick} onDelete={() => {}} />,
  );
  const [icon, text] = ['.MuiChip-deleteIcon', '.MuiChip-label'].map((part) =>
    colorOf(container.querySelector(part)),
  );
  expect(icon).toBe(text);
});

/** The test document leaves an inherited colour unresolved. */
function colorOf(element: Element | null): string | undefined {
  // Climbs parent by parent until a colour other than "inherit" turns up.
  const color = element ? getComputedStyle(element).color : undefined;
  return color === 'inherit' ? colorOf(element?.parentElement ?? null) : color;
}
