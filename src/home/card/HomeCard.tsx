/*
 * Draws the frame that home cards share: a section with the header on top and the card's content
 * below. Props that the frame doesn't use itself go on to HomeCardHeader. Controls inside a card
 * stop their clicks with ownClick, so that these don't also trigger onOpen here.
 */
import Box from '@mui/material/Box';
import type { CSSObject, SxProps, Theme } from '@mui/material/styles';
import type { ReactNode } from 'react';
import { sxList } from '../../ui/styles/sxList';
import { HomeCardHeader, type HomeCardHeaderProps } from './HomeCardHeader';

export interface OpensTarget {
  /** With it the whole card can be clicked. */
  readonly onOpen?: () => void;
}

interface HomeCardProps extends HomeCardHeaderProps, OpensTarget {
  readonly sx?: SxProps<Theme>;
  readonly children?: ReactNode;
}

/** The surface and the header of every card. A host restyles the surface through `[data-home-card]`. */
export function HomeCard({ onOpen, sx, children, ...header }: HomeCardProps) {
  // The caller's sx comes last in the list, so it wins over the card's own styles.
  return (
    <Box
      component="section"
      aria-label={header.title}
      data-home-card
      onClick={onOpen && (() => onOpen())}
      sx={[cardSx, Boolean(onOpen) && clickableSx, ...sxList(sx)]}
    >
      <HomeCardHeader {...header} />
      {children}
    </Box>
  );
}

function cardSx({ custom }: Theme): CSSObject {
  return {
    height: '100%',
    minWidth: 0,
    padding: '16px 18px',
    borderRadius: '14px',
    backgroundColor: custom.surface.inset,
    fontSize: '13.5px',
    transition: 'background-color 140ms ease',
  };
}

/**
 * Added only with onOpen, so that a card that leads nowhere doesn't look clickable.
 */
function clickableSx({ custom }: Theme): CSSObject {
  return { cursor: 'pointer', '&:hover': { backgroundColor: custom.surface.insetHover } };
}
