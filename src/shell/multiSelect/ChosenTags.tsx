/*
 * Shows the chosen tags as chips, in the order given, each with a button that removes it.
 */
import Box from '@mui/material/Box';
import Chip from '@mui/material/Chip';
import Typography from '@mui/material/Typography';
import { inOneLine } from '../../../common/cutText';

interface ChosenTagsProps {
  readonly tags: readonly string[];
  readonly onRemove: (tag: string) => void;
}

/**
 * Each tag is also the key of its chip, so the list must not hold duplicates. Only the label is
 * put in one line; onRemove gets the tag unchanged, and the owner can find it by comparison.
 */
export function ChosenTags({ tags, onRemove }: ChosenTagsProps) {
  return (
    <Box>
      <Typography variant="subtitle2" gutterBottom>{`已选择的标签 (${tags.length})`}</Typography>
      <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: '6px' }}>
        {tags.map((tag) => (
          <Chip
            key={tag}
            size="small"
            color="primary"
            label={inOneLine(tag)}
            onDelete={() => onRemove(tag)}
          />
        ))}
      </Box>
    </Box>
  );
}
