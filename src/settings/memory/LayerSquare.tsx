/*
 * Draws the small rounded square in a layer's theme colour that marks its button in the filter.
 */
import { useTheme } from '@mui/material/styles';
import { layerColor } from './layers';

export function LayerSquare({ layer }: { readonly layer: string }) {
  const backgroundColor = layerColor(useTheme(), layer);
  return (
    <span style={{ display: 'block', flex: 'none', width: 8, height: 8, borderRadius: 2, backgroundColor }} />
  );
}
