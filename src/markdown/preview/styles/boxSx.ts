/*
 * Builds the style rules for callouts, containers and embedded notes as one object of nested
 * selectors. A box sets the custom property --accent, from which its border, background and header
 * take their colours, so a callout type brings just one colour. The rules for embedded notes use
 * the theme's surface colours instead.
 */
import type { CSSObject, Theme } from '@mui/material/styles';
import { CALLOUT_TYPES } from '../../dialect/calloutTypes';
import { withoutOuterMargins } from './withoutOuterMargins';

const CALLOUT = ':is(.markdown-callout, .markdown-container)';
/**
 * The browser resolves the variable on the element that uses the result, so one string serves
 * whichever accent applies there: tint(22) is 22% accent and the rest transparent.
 */
const tint = (share: number) => `color-mix(in srgb, var(--accent) ${share}%, transparent)`;

/** Callouts, and the notes that a text embeds. */
export function boxSx({ palette, custom }: Theme): CSSObject {
  const accents = Object.entries(CALLOUT_TYPES).map(([type, { color }]) => [
    `& :is(.markdown-callout-${type}, .markdown-container-${type})`,
    { '--accent': color },
  ]);
  const part = (name: string) => `& :is(.markdown-callout-${name}, .markdown-container-${name})`;

  // The order counts. The base rule sets the colour of a quote, and the rules of the single types
  // are just as specific, so they replace it only by coming later. A type without an entry keeps
  // the quote colour.
  return {
    [`& ${CALLOUT}`]: {
      '--accent': CALLOUT_TYPES.quote.color,
      marginBlock: '0 1em',
      padding: '0.8em 1.1em',
      borderRadius: `${custom.radius.md}px`,
      border: `1px solid ${tint(22)}`,
      backgroundColor: tint(palette.mode === 'dark' ? 10 : 6),
    },
    ...Object.fromEntries(accents),
    [part('header')]: {
      display: 'flex',
      alignItems: 'baseline',
      gap: '0.5em',
      marginBottom: '0.4em',
      fontSize: '0.94em',
      fontWeight: 600,
      color: `color-mix(in srgb, var(--accent) 80%, ${palette.text.primary})`,
    },
    [part('icon')]: { lineHeight: 1 },
    ...withoutOuterMargins(part('content')),
    ...withoutOuterMargins(part('code-content')),
    '& summary': { listStyle: 'none', cursor: 'pointer' },
    '& summary::before': {
      content: '"›"',
      display: 'inline-block',
      width: '0.6em',
      transition: 'transform 150ms ease',
    },
    '& details[open] > summary::before': { transform: 'rotate(90deg)' },
    '& details:not([open]) > summary': { marginBottom: 0 },

    '& .markdown-wiki-link-embed': {
      marginBlock: '0 1em',
      padding: '0.8em 1.1em',
      borderRadius: `${custom.radius.md}px`,
      border: `1px solid ${custom.surface.strongBorder}`,
      backgroundColor: custom.surface.control,
    },
    '& :is(.markdown-wiki-link-embed-header, .markdown-wiki-link-embed-placeholder)': {
      display: 'flex',
      alignItems: 'baseline',
      gap: '0.5em',
      fontSize: '0.94em',
      color: palette.text.secondary,
    },
    '& .markdown-wiki-link-embed-header': { marginBottom: '0.6em', fontWeight: 600 },
    '& .markdown-wiki-link-embed-icon': { lineHeight: 1 },
    ...withoutOuterMargins('& .markdown-wiki-link-embed-body'),
  };
}
