/*
 * Builds the style rules for links, tags, marks and underlined text from the theme. The tints for
 * marks are defined as custom properties on the container, where the default mark and inline
 * styles within the text can refer to them by name. Dark mode uses stronger tints and adds two
 * rules for marks that bring their own colours.
 */
import { alpha, type CSSObject, type Theme } from '@mui/material/styles';
import { resolveTextColor } from '../../../../common/markdown/colors';
import { accentTextColor } from '../../../theme/accentTextColor';

/**
 * The names become part of the custom properties, such as --highlight-red. Yellow has to stay,
 * because a plain mark takes its background from it.
 */
const HIGHLIGHTS = ['red', 'orange', 'yellow', 'green', 'blue', 'indigo', 'purple', 'pink', 'gray'] as const;

/** Links, tags, marked and coloured text. */
export function inlineSx(theme: Theme): CSSObject {
  const { palette, custom } = theme;
  const accent = accentTextColor(theme);
  const isDark = palette.mode === 'dark';
  const tint = (color: string) => alpha(resolveTextColor(color), isDark ? 0.38 : 0.28);
  const highlights = HIGHLIGHTS.map((name) => [`--highlight-${name}`, tint(name)]);
  // The flag i matches addresses in whatever case they are written. The attribute makes this rule
  // more specific than the one for plain links, so its inherited colour wins over the accent.
  const fileLink = '& a:is([href^="file://" i], [href^="app://attachments/" i], [href^="attachments/" i])';

  // The rule for links that were not found weighs as much as the hover rule of plain links, and
  // keeps its dashed line under the pointer only because it comes later. In dark mode the gradient
  // lies as a dark veil over a mark's own background colour.
  return {
    ...Object.fromEntries(highlights),
    '& .markdown-tabs': { whiteSpace: 'pre', tabSize: 4 },
    '& a': {
      color: accent,
      textDecoration: 'none',
      textUnderlineOffset: '0.2em',
      '&:hover': { textDecoration: 'underline' },
    },
    '& a.markdown-wiki-link-not-found': {
      color: palette.text.secondary,
      textDecoration: 'underline dashed 1px',
    },
    [fileLink]: {
      padding: '0.1em 0.5em',
      borderRadius: '6px',
      color: 'inherit',
      backgroundColor: custom.surface.active,
      boxDecorationBreak: 'clone',
      '&::before': { content: '"📎"', marginRight: '0.3em', fontSize: '0.85em' },
      '&:hover': { textDecoration: 'none', backgroundColor: custom.surface.pressed },
    },
    '& .markdown-tag': {
      padding: '0.1em 0.55em',
      borderRadius: '999px',
      fontSize: '0.88em',
      color: accent,
      backgroundColor: alpha(palette.primary.main, isDark ? 0.2 : 0.09),
      boxDecorationBreak: 'clone',
    },
    '& .markdown-tag[data-tag-clickable]': {
      cursor: 'pointer',
      '&:hover': { backgroundColor: alpha(palette.primary.main, isDark ? 0.3 : 0.16) },
    },
    '& mark': {
      padding: '0.1em 0.2em',
      borderRadius: '3px',
      color: 'inherit',
      backgroundColor: 'var(--highlight-yellow)',
      boxDecorationBreak: 'clone',
    },
    // A light colour of one's own would leave no contrast to light letters. Who gives those a colour, too, has chosen both.
    ...(isDark && {
      '& mark[style]:not([style*="--highlight-"], [style^="color:"], [style*=" color:"])': {
        backgroundImage: 'linear-gradient(#18181ba6 0 0)',
      },
      // A colour for letters alone was chosen for a light mark.
      '& mark[style]:not([style*="background-color"])': { WebkitTextFillColor: palette.text.primary },
    }),
    '& u': { textUnderlineOffset: '0.2em' },
  };
}
