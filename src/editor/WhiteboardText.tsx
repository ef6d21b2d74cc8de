/*
 * Lists a board's texts as selectable paragraphs, with one message for a scene that can't be read
 * and another for a board without text.
 */
import Box from '@mui/material/Box';
import Typography from '@mui/material/Typography';
import { thinScrollbarSx } from '../ui/styles/scrollbars';
import { parseWhiteboardContent } from '../utils/whiteboards/whiteboardContent';

/** The words on a whiteboard, from top to bottom. They can only be read here. */
export function WhiteboardText({ scene }: { readonly scene: string }) {
  const texts = readTexts(scene);
  return (
    <Box sx={[thinScrollbarSx, { flex: 1, minHeight: 0, overflowY: 'auto', padding: '24px' }]}>
      {texts === undefined && <Typography color="error">画布数据格式错误</Typography>}
      {texts?.length === 0 && <Typography color="textSecondary">画布上没有文字</Typography>}
      {texts?.map(({ id, text }) => (
        <Typography key={id} sx={{ marginBottom: 2, whiteSpace: 'pre-wrap', userSelect: 'text' }}>
          {text}
        </Typography>
      ))}
    </Box>
  );
}

/**
 * Undefined means unreadable, an empty array means no text. Order goes by y, and by x only at
 * equal y: (300,10), (20,10), (0,5) becomes (0,5), (20,10), (300,10).
 */
function readTexts(scene: string) {
  try {
    return parseWhiteboardContent(scene)
      .elements.filter((element) => element.type === 'text' && !element.isDeleted)
      .map(({ id, text, x, y }) => ({ id, text: String(text ?? ''), x: Number(x), y: Number(y) }))
      .sort((one, other) => one.y - other.y || one.x - other.x);
  } catch {
    return undefined;
  }
}
