/*
 * Shows tags as small chips that wrap onto further lines, and nothing at all without tags. A
 * repeated tag appears once, which also keeps the React keys unique.
 */
import Box from '@mui/material/Box';
import Chip from '@mui/material/Chip';
import { inOneLine } from '../../../../common/cutText';

export function TagChips({ tags }: { readonly tags: readonly string[] }) {
  if (tags.length === 0) return null;
  return (
    <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: '6px', margin: '6px 0' }}>
      {[...new Set(tags)].map((tag) => (
        <Chip key={tag} label={inOneLine(tag)} size="small" color="primary" />
      ))}
    </Box>
  );
}
