/*
 * Draws the input bar that leads from the home page to the assistant. Typed text, dropped files
 * and pasted files all end in askAi, while a submit without text only opens the panel. The draft
 * is held by useWaitingWords under a fixed key and is emptied just before the question is handed
 * over. The close button opens a menu whose entries set one of two flags in the home store, and
 * Profile leaves the bar out when either is set.
 */
import Box from '@mui/material/Box';
import InputBase from '@mui/material/InputBase';
import { alpha, type CSSObject, type Theme } from '@mui/material/styles';
import { ZezarSparkleIcon } from '../icons/appIcons';
import { SendIcon } from '../icons/composerIcons';
import { CloseIcon } from '../icons/controlIcons';
import { useHomeStore } from '../store/home';
import { useWaitingWords } from '../store/waitingWords';
import { askAi, openAiPanel } from '../store/widgets/askAi';
import { takeDroppedFiles, takePastedFiles } from '../ui/attachments/takeFiles';
import { CompactIconButton } from '../ui/CompactIconButton';
import { type ContextMenuItem, ItemContextMenu } from '../ui/menus/ItemContextMenu';
import { useContextMenu } from '../ui/menus/useContextMenu';
import { notifyInfo } from '../ui/notify/notify';
import { isImeComposing } from '../utils/dom/isImeComposing';

/**
 * Built once outside the component, as the entries need none of its state: they reach for the
 * store at the click.
 */
const HIDING: readonly ContextMenuItem[] = [
  { label: '本次不显示', onClick: () => useHomeStore.getState().hideAiBarThisSession() },
  {
    label: '不再显示',
    // The notice names the ways back, because the menu disappears together with the bar.
    onClick: () => {
      useHomeStore.getState().setAiBarHidden(true);
      notifyInfo('已隐藏。可以在「编辑首页 → 添加卡片」或「设置 → AI」里重新打开');
    },
  },
];

/** Hands a question to the assistant. */
export function AiBar() {
  const [text, setText] = useWaitingWords('question on the home page');
  const [menu, openMenu] = useContextMenu();
  // Trimmed once for all uses: a draft of two spaces gives '', so the button offers to open the
  // panel and submit sends nothing.
  const question = text.trim();
  // Files take the typed words along, even if there are none. Unlike submit, this passes no
  // autoSend.
  const takeAlong = (files: readonly File[]) => {
    setText('');
    askAi(question, { files });
  };
  const submit = () => {
    // Returns before the draft is emptied, so that mere spaces stay in the field.
    if (!question) return openAiPanel();
    setText('');
    askAi(question, { autoSend: true });
  };

  return (
    <Box {...takeDroppedFiles(takeAlong)} sx={barSx}>
      <ZezarSparkleIcon color="primary" sx={{ fontSize: '18px', marginRight: '6px' }} />
      <InputBase
        placeholder="问 ZezarAI…"
        value={text}
        onChange={(event) => setText(event.target.value)}
        onKeyDown={(event) => {
          // An Enter that confirms a word in an input method must not send the half-written
          // question.
          if (event.key !== 'Enter' || isImeComposing(event)) return;
          event.preventDefault(); // The panel takes the focus at once, and the key would break a line in its field.
          submit();
        }}
        onPaste={takePastedFiles(takeAlong)}
        inputProps={{ 'aria-label': '问 ZezarAI' }}
        sx={{ flex: 1, fontSize: '14px' }}
      />
      <CompactIconButton title={question ? '发送' : '打开 AI'} onClick={submit}>
        <SendIcon color={question ? 'primary' : 'inherit'} />
      </CompactIconButton>
      <CompactIconButton
        title="隐藏输入框"
        onClick={(event) => openMenu({ el: event.currentTarget }, HIDING)}
      >
        <CloseIcon />
      </CompactIconButton>
      <ItemContextMenu {...menu} minWidth={140} />
    </Box>
  );
}

/**
 * The border reacts to focus anywhere within the bar, so it is also tinted while one of the
 * buttons has the focus.
 */
function barSx({ palette, custom }: Theme): CSSObject {
  return {
    display: 'flex',
    alignItems: 'center',
    gap: '4px',
    height: '46px',
    paddingInline: '16px 10px',
    border: `1px solid ${palette.divider}`,
    borderRadius: '14px',
    backgroundColor: custom.surface.control,
    transition: 'border-color 160ms ease',
    '&:focus-within': { borderColor: alpha(palette.primary.main, 0.55) },
  };
}
