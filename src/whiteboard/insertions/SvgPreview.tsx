/*
 * Shows SVG code as a picture, or a line of text where there is none. The result of buildPreview
 * holds either an address or a text, and the frame chooses its content and its background by which
 * of the two keys is present.
 */
import Box from '@mui/material/Box';
import { useMemo } from 'react';
import { errorMessage } from '../../../common/errorMessage';
import { svgCodeToDataUrl } from '../../utils/diagrams/svgAsset';

/** The picture that the code would become, or why there is none. */
export function SvgPreview({ source }: { readonly source: string }) {
  const preview = useMemo(() => buildPreview(source), [source]);
  return (
    <Box sx={{ ...frameSx, backgroundColor: 'address' in preview ? '#ffffff' : 'action.hover' }}>
      {'address' in preview ? (
        <Box component="img" src={preview.address} alt="SVG 预览" sx={pictureSx} />
      ) : (
        preview.text
      )}
    </Box>
  );
}

function buildPreview(source: string): { readonly address: string } | { readonly text: string } {
  if (source.trim() === '') return { text: '输入 SVG 源码后在这里预览' };
  try {
    // A throw becomes a text, so half-typed code doesn't break the rendering of the dialog.
    return { address: svgCodeToDataUrl(source) };
  } catch (error) {
    return { text: errorMessage(error) || 'SVG 暂时无法预览' };
  }
}

const frameSx = {
  position: 'relative',
  minHeight: 180,
  display: 'grid',
  placeItems: 'center',
  padding: 2,
  border: '1px solid',
  borderColor: 'divider',
  borderRadius: '12px',
  color: 'text.secondary',
  fontSize: '13px',
} as const;

/**
 * Absolute, so the picture fits the frame and doesn't stretch it.
 */
const pictureSx = {
  position: 'absolute',
  width: '100%',
  height: '100%',
  padding: 1.5,
  objectFit: 'contain',
} as const;
