/*
 * Asks whether a note should change its type, and shows progress while the conversion runs. The
 * type of conversion picks the wording from TEXTS and decides whether the AI button is offered.
 * The dialog keeps no state: the parent opens it, gets the answer through `onClose` and closes it
 * or sets `loading`.
 */
import Alert from '@mui/material/Alert';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Dialog from '@mui/material/Dialog';
import DialogActions from '@mui/material/DialogActions';
import DialogContent from '@mui/material/DialogContent';
import DialogTitle from '@mui/material/DialogTitle';
import Typography from '@mui/material/Typography';
import { ZezarSparkleIcon } from '../../icons/appIcons';
import { keepEvents } from '../../utils/dom/keepEvents';
import { useFullScreenElement } from '../../utils/dom/useFullScreenElement';
import { ConversionProgress } from './ConversionProgress';
import type { ConversionChoice } from './TypeConversion';

/**
 * Its keys are the allowed values of `conversionType`, so a new direction is added here first.
 * Within one list the texts must differ, because they serve as React keys.
 */
const TEXTS = {
  'markdown-to-whiteboard': {
    title: '转换为画布笔记',
    target: '画布',
    points: [
      { text: 'Markdown 文本内容将自动转换为画布文本框', isBold: false },
      { text: '标题将使用更大的字体显示（H1-H6）', isBold: false },
      { text: '列表、代码块、引用将被智能识别', isBold: false },
      { text: '图片将自动转换为画布图片元素', isBold: true },
      { text: '附件和录音不会带到画布上', isBold: true },
      { text: '原始 Markdown 内容将被画布数据替代', isBold: false },
    ],
    question: '确定要继续转换吗？',
  },
  'whiteboard-to-markdown': {
    title: '转换为 Markdown 笔记',
    target: 'Markdown',
    points: [
      { text: '画布内容将智能转换为 Markdown', isBold: true },
      { text: '文本框将按位置顺序转换为段落', isBold: false },
      { text: '大字体文本将自动识别为标题', isBold: false },
      { text: '画布图片将保存并转换为 Markdown 图片语法', isBold: true },
      { text: '绘图元素（线条、形状等）将被忽略', isBold: false },
    ],
    question: '确定要将画布内容转换为 Markdown 笔记吗？',
  },
} as const;

interface NoteConversionDialogProps {
  readonly open: boolean;
  /**
   * Gets false for leaving by button, Escape or backdrop, true for the plain conversion and 'ai'
   * for the designed one, which only the way to a whiteboard offers.
   */
  readonly onClose: (choice: ConversionChoice) => void;
  readonly conversionType: keyof typeof TEXTS;
  readonly noteTitle?: string;
  /** It can't be closed then. */
  readonly loading?: boolean;
  readonly loadingText?: string;
}

/** Tells what becomes of a note when it changes its type, and asks whether it should. */
export function NoteConversionDialog(props: NoteConversionDialogProps) {
  const { open, onClose, conversionType, loading = false, loadingText } = props;
  // While loading there is no close handler and no button, so neither Escape nor a click on the
  // backdrop does anything. The dialog is mounted inside the full-screen element, if there is one,
  // because the browser would not show a dialog elsewhere in the page then.
  return (
    <Dialog
      {...keepEvents}
      open={open}
      onClose={loading ? undefined : () => onClose(false)}
      container={useFullScreenElement()}
      maxWidth="sm"
      fullWidth
    >
      <DialogTitle>{TEXTS[conversionType].title}</DialogTitle>
      <DialogContent>
        {loading ? <ConversionProgress text={loadingText} /> : <Outlook {...props} />}
      </DialogContent>
      {!loading && (
        <DialogActions>
          <Button onClick={() => onClose(false)} sx={{ color: 'text.secondary' }}>
            取消
          </Button>
          {conversionType === 'markdown-to-whiteboard' && (
            <Button variant="outlined" startIcon={<ZezarSparkleIcon />} onClick={() => onClose('ai')}>
              AI 转换
            </Button>
          )}
          <Button variant="contained" onClick={() => onClose(true)}>
            确认转换
          </Button>
        </DialogActions>
      )}
    </Dialog>
  );
}

/**
 * A missing or empty title is replaced by a general name, and a long one may break anywhere. The
 * role 'note' replaces the Alert's default 'alert', which screen readers would announce as urgent.
 */
function Outlook({ conversionType, noteTitle }: NoteConversionDialogProps) {
  const { target, points, question } = TEXTS[conversionType];
  return (
    <>
      <Typography variant="body2" sx={{ marginBottom: 1.5, overflowWrap: 'anywhere' }}>
        将笔记 <strong>"{noteTitle || '未命名笔记'}"</strong> 转换为{target}笔记：
      </Typography>
      <Alert severity="info" role="note">
        <Box component="ul" sx={{ margin: '0 0 10px', paddingLeft: '1.2em', lineHeight: 1.8 }}>
          {points.map(({ text, isBold }) => (
            <li key={text}>{isBold ? <strong>{text}</strong> : text}</li>
          ))}
        </Box>
        {question}
      </Alert>
    </>
  );
}
