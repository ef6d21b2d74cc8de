import { MultiSelectBar, type MultiSelectBarProps } from '../../ui/lists/MultiSelectBar';
import type { MultiSelectReport } from '../../ui/lists/multiSelection';
import { ExportZipButton } from './ExportZipButton';

interface ListSelectionBarProps extends MultiSelectBarProps {
  readonly exportNoteIds?: MultiSelectReport['selectedIds'];
}

/** The bar for the lists of the sidebar, whose notes can also be exported. */
export function ListSelectionBar({ exportNoteIds, ...props }: ListSelectionBarProps) {
  return (
    <MultiSelectBar {...props}>{exportNoteIds && <ExportZipButton ids={exportNoteIds} />}</MultiSelectBar>
  );
}
