/*
 * Lists the unlinked mentions of a title and gives each row a button that turns those in that note
 * into links. The list follows from the search alone, so a converted note leaves it once a new
 * search object comes in.
 */
import { useMemo, useState } from 'react';
import { LinkIcon } from '../../icons/commandIcons';
import { CompactIconButton } from '../../ui/CompactIconButton';
import { convertMentions } from './convertMentions';
import { ReferringNoteList } from './ReferringNoteList';
import { listUnlinkedMentions, type ReferenceSearch } from './referringNotes';

interface UnlinkedMentionsPanelProps {
  readonly search: ReferenceSearch;
  readonly onSelect: (noteId: number) => void;
}

/** The notes that name a note without linking to it, each with a button that makes them link. */
export function UnlinkedMentionsPanel({ search, onSelect }: UnlinkedMentionsPanelProps) {
  const { noteTitle } = search;
  const notes = useMemo(() => listUnlinkedMentions(search), [search]);
  const [convertingId, setConvertingId] = useState<number | null>(null);

  const convert = async (id: number) => {
    // One conversion runs at a time. Clicks on other rows are ignored meanwhile, although only the
    // button of the running row is disabled.
    if (convertingId !== null) return;
    setConvertingId(id);
    // A failed conversion is caught and reported in there, so the reset below is still reached.
    await convertMentions(id, noteTitle);
    setConvertingId(null);
  };
  const renderButton = (id: number) => (
    <CompactIconButton
      title={`将该笔记中所有"${noteTitle}"转为双链`}
      disabled={id === convertingId}
      onClick={() => convert(id)}
      sx={{ marginRight: '2px' }}
    >
      <LinkIcon />
    </CompactIconButton>
  );

  return (
    <ReferringNoteList caption="未链接的提及" notes={notes} onSelect={onSelect} renderAction={renderButton} />
  );
}
