import { useTheme } from '@mui/material/styles';

const COLORS = {
  light: {
    dim: 'rgba(38, 48, 62, 0.42)',
    paper: '#fffdf8',
    accent: '#17685f',
    onAccent: '#ffffff',
    gold: '#f0c566',
    marker: 'rgba(240, 197, 102, 0.42)',
  },
  dark: {
    dim: 'rgba(4, 8, 18, 0.7)',
    paper: '#24272b',
    accent: '#8ad8cb',
    onAccent: '#10302b',
    gold: '#e5c679',
    marker: 'rgba(229, 198, 121, 0.22)',
  },
} as const;

/** The tour looks like a page from a sketchbook, whatever the primary colour is. */
export function useTourColors() {
  return COLORS[useTheme().palette.mode];
}
