/*
 * Draws the note's headings as buttons, indented by level, and reports a click by the heading's
 * index. The section and its rows are memoised, so with an unchanged callback a new outline
 * redraws just the rows whose index, level or text differs.
 */
import { styled } from '@mui/material/styles';
import { memo } from 'react';
import { ellipsisSx } from '../../ui/styles/ellipsisSx';
import type { OutlineEntry } from './extractHeadings';
import { Hint, Row, Section } from './listParts';

/** With its place in the whole outline. */
interface ListedEntry extends OutlineEntry {
  readonly index: number;
}

interface OutlineSectionProps {
  readonly entries: readonly ListedEntry[];
  /** Must stay the same. */
  readonly onJump: (index: number) => void;
}

/**
 * Level 1 starts at 8 px, level 3 at 8 + 2 * 14 = 36 px.
 */
const INDENT_PX = 14;

export const OutlineSection = memo(({ entries, onJump }: OutlineSectionProps) => (
  <Section caption={`大纲（${entries.length}）`}>
    {entries.length === 0 && <Hint>当前笔记没有标题</Hint>}
    {entries.map(({ index, level, text }) => (
      <Entry key={index} {...{ index, level, text, onJump }} />
    ))}
  </Section>
));

/**
 * The line index stays out, since a line added above a heading would change it and redraw a row
 * that looks the same.
 */
type EntryProps = Omit<ListedEntry, 'lineIndex'> & Pick<OutlineSectionProps, 'onJump'>;

const Entry = memo(({ index, level, text, onJump }: EntryProps) => (
  <EntryRow
    type="button"
    data-level={level}
    style={{ paddingLeft: 8 + (level - 1) * INDENT_PX }}
    onClick={() => onJump(index)}
  >
    {text}
  </EntryRow>
));

const EntryRow = styled(Row)(({ theme: { palette } }) => ({
  ...ellipsisSx,
  color: palette.text.secondary,
  '&[data-level="1"]': { fontSize: '14px', fontWeight: 600, color: palette.text.primary },
  '&[data-level="2"]': { fontWeight: 600 },
}));
