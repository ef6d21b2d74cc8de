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
  expect(colorOf(container.querySelector('.MuiChip-deleteIcon'))).toBe('rgb(25, 118, 210)');
});

/** The test document leaves an inherited colour unresolved. */
function colorOf(element: Element | null): string | undefined {
  const color = element ? getComputedStyle(element).color : undefined;
  return color === 'inherit' ? colorOf(element?.parentElement ?? null) : color;
}
