/*
 * Lets the user search for cards and add them to the home page from a popover. The typed text
 * becomes a query, useCardOffers turns it into two lists, and each entry is drawn as an
 * AddCardMenuItem that does its own adding. Adding a card doesn't close the popover; a click
 * outside, Escape or the button for an AI widget does.
 */
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Popover from '@mui/material/Popover';
import { useState } from 'react';
import { ZezarSparkleIcon } from '../../icons/appIcons';
import { askAiToCreateWidget } from '../../store/widgets/askAi';
import { SearchField } from '../../ui/SearchField';
import { thinScrollbarSx } from '../../ui/styles/scrollbars';
import { smallSx } from '../card/pieces';
import { AddCardMenuItem } from './AddCardMenuItem';
import { type CardOffer, useCardOffers } from './useCardOffers';

interface AddCardPickerProps {
  /** The picker is open while there is one. */
  readonly anchorEl: HTMLElement | null;
  readonly onClose: () => void;
}

export function AddCardPicker({ anchorEl, onClose }: AddCardPickerProps) {
  return (
    <Popover
      open={anchorEl !== null}
      anchorEl={anchorEl}
      onClose={onClose}
      anchorOrigin={{ vertical: 'bottom', horizontal: 'right' }}
      transformOrigin={{ vertical: -8, horizontal: 'right' }}
      slotProps={{ paper: { sx: paperSx } }}
    >
      <Offers onClose={onClose} />
    </Popover>
  );
}

/**
 * A component of its own, because Popover mounts its children only while it is open: the search
 * text and the state within useCardOffers start afresh at each opening.
 */
function Offers({ onClose }: Pick<AddCardPickerProps, 'onClose'>) {
  const [text, setText] = useState('');
  const query = text.trim().toLowerCase();
  const { builtIn, widgets } = useCardOffers(query);
  const askForWidget = () => {
    onClose();
    askAiToCreateWidget();
  };
  return (
    <>
      <Box sx={{ padding: '12px 12px 4px' }}>
        <SearchField autoFocus label="搜索卡片" value={text} onChange={setText} />
      </Box>
      <Box sx={{ ...thinScrollbarSx, paddingLeft: '6px' }}>
        <Section
          title="内置卡片"
          offers={builtIn}
          emptyText={query ? '没有匹配的卡片' : '内置卡片都已在首页上'}
        />
        <Section title="组件" offers={widgets} emptyText={query ? '没有匹配的组件' : '没有可以添加的组件'} />
      </Box>
      <Button
        variant="outlined"
        startIcon={<ZezarSparkleIcon />}
        onClick={askForWidget}
        sx={{ flex: 'none', margin: '8px 12px 12px', borderStyle: 'dashed' }}
      >
        用 AI 做一个新组件
      </Button>
    </>
  );
}

interface SectionProps {
  readonly title: string;
  readonly offers: readonly CardOffer[];
  /**
   * Shown in place of the rows when there are no offers. The caller words it by the query: nothing
   * matches, or nothing is left to add.
   */
  readonly emptyText: string;
}

/**
 * The id serves only as the React key. The rest of an offer is just what AddCardMenuItem takes, so
 * a new field of CardOffer would be passed on to it as well.
 */
function Section({ title, offers, emptyText }: SectionProps) {
  return (
    <section>
      <Box component="h3" sx={{ ...smallSx, margin: '10px 10px 2px', fontWeight: 600 }}>
        {title}
      </Box>
      {offers.length === 0 && (
        <Box sx={{ ...smallSx, padding: '6px 10px', fontSize: '13px' }}>{emptyText}</Box>
      )}
      {offers.map(({ id, ...offer }) => (
        <AddCardMenuItem key={id} {...offer} />
      ))}
    </section>
  );
}

/**
 * The height follows the window until it reaches 560px: a window 600px high leaves 480px.
 */
const paperSx = {
  display: 'flex',
  flexDirection: 'column',
  width: '340px',
  maxHeight: 'min(560px, 100vh - 120px)',
  overflow: 'hidden',
} as const;
