/*
 * Shows one timeline item in full: a head with title and time, a scrolling body with text and
 * media, and a row of buttons. Whether a draft is given decides two places together: the editor
 * replaces the text, and the save and cancel buttons replace those of the item. The media stay
 * visible during an edit. Nothing here holds state; each button calls the layers or actions of the
 * bubble host.
 */
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Chip from '@mui/material/Chip';
import { inOneLine } from '../../../../common/cutText';
import { PictureIcon } from '../../../icons/commandIcons';
import { FileIcon, MicrophoneIcon } from '../../../icons/composerIcons';
import { CloseIcon } from '../../../icons/controlIcons';
import { CompactIconButton } from '../../../ui/CompactIconButton';
import { thinScrollbarSx } from '../../../ui/styles/scrollbars';
import { descriptionLines } from '../model/noteMedia';
import type { TimelineItem } from '../model/timelineItem';
import { clockTime, dayLabel } from '../model/timelineTimes';
import { useBubbleHost } from './BubbleHost';
import { canEditNoteText, type Draft, type ItemAtBubble } from './BubbleLayers';
import { DraftButtons, DraftField } from './DraftField';
import { DrawingPreview, iconOfKind, LinkChips, Pictures, Recordings } from './ItemMedia';

interface ItemDetailsProps {
  readonly detail: ItemAtBubble;
  readonly draft: Draft | null;
}

/**
 * The keys are the badge labels exactly as they are shown, so renaming a label means changing its
 * key too. A label without an entry gets the file icon.
 */
const BADGE_ICONS: Readonly<Record<string, typeof FileIcon>> = { 语音: MicrophoneIcon, 图片: PictureIcon };

/** The whole text and all media of an item. */
export function ItemDetails({ detail, draft }: ItemDetailsProps) {
  const { item } = detail;
  // If this comes out empty, the text element is left out altogether, so it takes no gap in the
  // grid.
  const text = item.type === 'todo' ? descriptionLines(item.fullBody) : item.fullBody || item.body;
  // The key on the box below makes React build it anew for another item. Scroll position and
  // half-typed words therefore don't carry over from one item to the next.
  return (
    <>
      <DetailsHead item={item} />
      <Box key={item.id} className="item" sx={{ ...thinScrollbarSx, padding: '4px 10px 2px 16px' }}>
        {item.badges.length > 0 && <Badges badges={item.badges} />}
        {draft ? <DraftField draft={draft} /> : text && <div className="item-body">{text}</div>}
        <Recordings references={item.audios} />
        {item.type !== 'todo' && <LinkChips links={[...item.references, ...item.files]} />}
        {item.type === 'whiteboard' && <DrawingPreview item={item} />}
        <Pictures references={item.images} />
      </Box>
      <Box
        sx={{
          display: 'flex',
          alignItems: 'center',
          justifyContent: 'flex-end',
          gap: '8px',
          padding: '10px 16px 12px',
        }}
      >
        {draft ? <DraftButtons draft={draft} /> : <ItemButtons detail={detail} />}
      </Box>
    </>
  );
}

/**
 * The title's box scrolls by itself above 120px and the close button stands beside it, so a long
 * title neither crowds out the text nor pushes the button away.
 */
function DetailsHead({ item }: { readonly item: TimelineItem }) {
  const { layers } = useBubbleHost();
  const KindIcon = iconOfKind(item.type);
  return (
    <Box sx={{ display: 'flex', alignItems: 'center', gap: '10px', padding: '12px 12px 6px 16px' }}>
      <KindIcon color="primary" fontSize="small" />
      <Box sx={{ flex: 1, maxHeight: '120px', overflow: 'auto', fontSize: '15px', overflowWrap: 'anywhere' }}>
        <div className="item-title">{inOneLine(item.title, 1000)}</div>
        <div className="item-caption">{`${dayLabel(item.time)} ${clockTime(item.time)}`}</div>
      </Box>
      <CompactIconButton aria-label="关闭预览" onClick={layers.closeDetail} sx={{ alignSelf: 'flex-start' }}>
        <CloseIcon />
      </CompactIconButton>
    </Box>
  );
}

/**
 * The label is also the React key, which presumes that an item carries no label twice.
 */
function Badges({ badges }: { readonly badges: readonly string[] }) {
  return (
    <div className="item-links">
      {badges.map((badge) => {
        const Icon = BADGE_ICONS[badge] ?? FileIcon;
        return <Chip key={badge} size="small" variant="outlined" icon={<Icon />} label={badge} />;
      })}
    </div>
  );
}

function ItemButtons({ detail }: { readonly detail: ItemAtBubble }) {
  const { actions, layers } = useBubbleHost();
  const { item } = detail;
  const isTodo = item.type === 'todo';
  const open = () => {
    // Closed first, so that the details don't stay over what is opened.
    layers.closeDetail();
    actions.open(item);
  };
  return (
    <>
      {(isTodo || canEditNoteText(item)) && (
        <Button size="small" onClick={() => layers.edit(detail)}>
          编辑
        </Button>
      )}
      <Button size="small" variant="contained" onClick={open}>
        {isTodo ? '去待办' : '打开'}
      </Button>
    </>
  );
}
