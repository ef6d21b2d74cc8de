/*
 * Defines the look of timeline items by class name, so that bubbles and details share one set of
 * rules and their markup carries only classes. The base rules cover all parts of an item; two
 * smaller objects lay out the pictures for a bubble and for the details. These reuse keys of the
 * base such as `.item-drawing`, so spreading one over the other would replace the whole rule and
 * lose, for example, its rounded corners.
 */
import { alpha, type CSSObject, type Theme } from '@mui/material/styles';
import { ellipsisSx } from '../../../ui/styles/ellipsisSx';

/**
 * Strips the browser's look from a button. It is spread in first, so that what follows wins: the
 * tick button sets its own border and, after `font`, its own font size.
 */
const bareButton: CSSObject = {
  padding: 0,
  border: 0,
  background: 'none',
  font: 'inherit',
  color: 'inherit',
};

/** For an element around bubbles or details: the look of an item's parts. */
export function itemStyles({ palette }: Theme): CSSObject {
  // Mixed from the text colour, so the tint follows the theme.
  const well = alpha(palette.text.primary, 0.05);
  // `minmax(0, 1fr)` lets the column become narrower than its content; with a plain `1fr` a wide
  // row of pictures would stretch the item. The selectors compare with "true" because React writes
  // booleans in `data-` and `aria-` attributes as words.
  return {
    '& .item': {
      display: 'grid',
      gridTemplateColumns: 'minmax(0, 1fr)',
      gap: '6px',
      fontSize: '14px',
      lineHeight: 1.6,
      overflowWrap: 'anywhere',
    },
    '& .item-head': { display: 'flex', alignItems: 'flex-start', gap: '8px' },
    '& .item-title': {
      fontWeight: 650,
      '&[data-done="true"]': { opacity: 0.62, textDecoration: 'line-through' },
    },
    '& .item-body': { whiteSpace: 'pre-wrap' },
    '& .item-caption': { fontSize: '11.5px', color: palette.text.secondary },
    '& .item-foot': {
      display: 'flex',
      flexWrap: 'wrap',
      justifyContent: 'flex-end',
      gap: '0 8px',
      marginTop: '-3px',
    },
    '& .item-check': {
      ...bareButton,
      flex: 'none',
      display: 'grid',
      placeItems: 'center',
      width: '17px',
      height: '17px',
      marginTop: '3px',
      border: `1.5px solid ${palette.text.secondary}`,
      borderRadius: '5px',
      fontSize: '13px',
      cursor: 'pointer',
      '&:hover': { borderColor: palette.success.main },
      '&[aria-pressed="true"]': {
        borderColor: 'transparent',
        color: '#fff',
        backgroundColor: palette.success.main,
      },
    },
    '& .item-links': { display: 'flex', flexWrap: 'wrap', gap: '6px' },
    '& .item-link': {
      display: 'flex',
      alignItems: 'center',
      gap: '6px',
      boxSizing: 'border-box',
      maxWidth: '100%',
      padding: '3px 10px 3px 8px',
      borderRadius: '8px',
      fontSize: '12.5px',
      color: 'inherit',
      textDecoration: 'none',
      backgroundColor: well,
      '&:hover': { backgroundColor: alpha(palette.text.primary, 0.1) },
      '& svg': { fontSize: '15px', color: palette.text.secondary },
      '& span': { ...ellipsisSx },
    },
    // As high as the player that takes its place: what grows above the view would move the feed.
    '& .item-recording': {
      display: 'grid',
      alignItems: 'center',
      width: '460px',
      maxWidth: '100%',
      minHeight: '52px',
    },
    '& .item-pictures': { display: 'grid', gap: '6px' },
    '& .item-picture': {
      ...bareButton,
      overflow: 'hidden',
      borderRadius: '10px',
      backgroundColor: well,
      cursor: 'zoom-in',
      '& img': { display: 'block', width: '100%', height: '100%', objectFit: 'cover' },
    },
    '& .item-drawing': { display: 'block', width: '100%', borderRadius: '10px', backgroundColor: '#fff' },
  };
}

/** In a bubble the pictures are cropped to tiles. */
export const bubblePictureStyles: CSSObject = {
  '& .item-pictures': {
    gridTemplateColumns: 'repeat(2, minmax(88px, 140px))',
    gridAutoRows: '92px',
    '&:has(> :only-child)': { gridTemplateColumns: 'minmax(88px, 180px)' },
  },
  '& .item-drawing': { width: '320px', maxWidth: '100%', height: '164px', objectFit: 'cover' },
};

/**
 * In the details the pictures form one row that scrolls sideways: seven take 7 × 140 + 6 × 6 =
 * 1016px. In a bubble, four fill two rows, 2 × 92 + 6 = 190px high. A whiteboard is shown whole
 * here, not cropped.
 */
export const detailPictureStyles: CSSObject = {
  '& .item-pictures': {
    gridAutoFlow: 'column',
    gridAutoColumns: '140px',
    gridTemplateRows: '104px',
    overflowX: 'auto',
  },
  '& .item-drawing': { maxHeight: '320px', objectFit: 'contain' },
};
