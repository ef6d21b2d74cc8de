import {
  COLORS,
  contrastText,
  DISABLED_GROUND,
  DIVIDER,
  each,
  FONT,
  hoverTint,
  PAPER,
  RADIUS,
  RINGS,
  STATES,
  shadow,
  space,
  TEXT,
  tinted,
} from './tokens';

// The page's sheet doesn't reach into shadow trees, so the elements take the rules of their family from here too.

export const BUTTON_CSS = `
.pn-btn {
  display: inline-flex; align-items: center; justify-content: center; box-sizing: border-box;
  padding: ${space(1)} ${space(2)}; border: none; border-radius: ${RADIUS}; background: none;
  font-family: ${FONT}; font-size: 14px; font-weight: 500; color: inherit;
  white-space: nowrap; text-decoration: none; user-select: none; cursor: pointer;
  transition: background-color 0.2s, box-shadow 0.2s;
}
.pn-btn:disabled { opacity: 0.6; cursor: not-allowed; pointer-events: none; }
${each(
  ['primary', 'secondary'] as const,
  (color) => `
.pn-btn-${color} { background: ${COLORS[color].main}; color: ${contrastText(color)}; }
.pn-btn-${color}:hover:not(:disabled) { background: ${COLORS[color].dark}; }`,
)}
.pn-btn-primary:hover:not(:disabled) { box-shadow: ${shadow(4, 0.2)}; }
.pn-btn-primary:active:not(:disabled) { background: ${COLORS.primary.dark}; transform: translateY(1px); }
${each(
  ['outlined', 'text'],
  (variant) => `
.pn-btn-${variant} { background: transparent; color: ${COLORS.primary.main}; }
.pn-btn-${variant}:hover:not(:disabled) { background: ${hoverTint('rgba(25, 118, 210, 0.08)')}; }`,
)}
.pn-btn-outlined { border: 1px solid ${COLORS.primary.main}; }
.pn-btn-sm { padding: 4px 12px; font-size: 13px; }
.pn-btn-lg { padding: 12px 24px; font-size: 15px; }
.pn-btn-block { width: 100%; }
.pn-btn-icon { padding: ${space(1)}; border-radius: 50%; aspect-ratio: 1; }`;

export const CARD_CSS = `
.pn-card {
  background: ${PAPER}; border-radius: ${RADIUS}; box-shadow: ${shadow(2, 0.1)}; overflow: hidden;
  transition: box-shadow 0.2s, transform 0.2s;
}
.pn-card-hover:hover { transform: translateY(-2px); box-shadow: ${shadow(8, 0.15)}; }
.pn-card-body { padding: ${space(3)}; }
.pn-card-body-sm { padding: ${space(2)}; }
.pn-card-body-lg { padding: ${space(4)}; }
.pn-card-title { margin: 0 0 ${space(2)}; font-size: 18px; font-weight: 600; color: ${TEXT.primary}; }
.pn-card-description { font-size: 14px; line-height: 1.6; color: ${TEXT.secondary}; }`;

export const INPUT_CSS = `
.pn-input {
  box-sizing: border-box; width: 100%; padding: ${space(1)} ${space(2)};
  border: 1px solid ${DIVIDER}; border-radius: ${RADIUS}; outline: none; background: ${PAPER};
  font-family: ${FONT}; font-size: 14px; color: ${TEXT.primary};
}
.pn-input:focus { border-color: ${COLORS.primary.main}; box-shadow: 0 0 0 2px ${RINGS.primary}; }
.pn-input:disabled { background: ${DISABLED_GROUND}; color: ${TEXT.disabled}; cursor: not-allowed; }
.pn-input-error { border-color: ${COLORS.error.main}; }
.pn-input-error:focus { border-color: ${COLORS.error.main}; box-shadow: 0 0 0 2px ${RINGS.error}; }
.pn-textarea { min-height: 100px; resize: vertical; }`;

export const CHIP_CSS = `
.pn-chip {
  display: inline-flex; align-items: center; gap: 4px; padding: 4px 12px; border-radius: 16px;
  background: ${hoverTint('rgba(0,0,0,0.08)')}; color: ${TEXT.primary};
  font-family: ${FONT}; font-size: 13px; font-weight: 500;
}
${each(Object.entries(COLORS), ([name, shades]) => `.pn-chip-${name} { ${tinted(shades)} }`)}`;

export const ALERT_CSS = `
.pn-alert {
  margin-bottom: ${space(2)}; padding: ${space(2)}; border-left: 4px solid; border-radius: ${RADIUS};
  font-family: ${FONT};
}
${each(STATES, (state) => {
  const shades = COLORS[state];
  return `.pn-alert-${state} { border-left-color: ${shades.main}; ${tinted(shades)} }`;
})}`;

export const SPINNER_CSS = `
.pn-spinner {
  display: inline-block; box-sizing: border-box; width: 40px; height: 40px;
  border: 4px solid ${hoverTint('rgba(0,0,0,0.1)')}; border-top-color: ${COLORS.primary.main}; border-radius: 50%;
  animation: pn-spin 0.8s linear infinite;
}
.pn-spinner-sm { width: 20px; height: 20px; border-width: 2px; }
.pn-spinner-lg { width: 60px; height: 60px; border-width: 6px; }
@keyframes pn-spin { to { transform: rotate(360deg); } }`;
