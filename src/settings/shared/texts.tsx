import Typography, { type TypographyProps } from '@mui/material/Typography';
import type { ElementType } from 'react';
import { sxList } from '../../ui/styles/sxList';

type TextProps = TypographyProps<'span', { readonly component?: ElementType }>;

/** Names a card, a choice or an entry of a list. */
export function CardTitle({ sx, ...text }: TextProps) {
  return <Typography {...text} sx={[{ fontSize: '14px', fontWeight: 600 }, ...sxList(sx)]} />;
}

/** The small grey words that explain something. */
export function Caption(text: TextProps) {
  return <Typography variant="caption" color="textSecondary" {...text} />;
}
