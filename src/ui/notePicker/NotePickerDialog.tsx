/*
 * Lets the user choose one stored note or whiteboard, or make a new one. The outer component only
 * decides when a fresh inner one is mounted; the inner one holds the search text and the
 * selection. The store's notes are first reduced to those on offer, then to those that match the
 * query, and the selection is an id looked up in that last list. Enter, a double click and the
 * confirm button all lead to the same pick, and while it is busy the controls are locked.
 */
import Alert from '@mui/material/Alert';
import Button from '@mui/material/Button';
import CircularProgress from '@mui/material/CircularProgress';
import Dialog from '@mui/material/Dialog';
import DialogActions from '@mui/material/DialogActions';
import DialogContent from '@mui/material/DialogContent';
import DialogTitle from '@mui/material/DialogTitle';
import TextField from '@mui/material/TextField';
import Typography from '@mui/material/Typography';
import { type KeyboardEvent, useMemo, useState } from 'react';
import type { PageNote } from '../../../common/types/notes/note';
import { ZezarNoteIcon, ZezarWhiteboardIcon } from '../../icons/appIcons';
import { useAllNotes } from '../../store/useAllNotes';
import { clamp } from '../../utils/clamp';
import { isImeComposing } from '../../utils/dom/isImeComposing';
import { keepEvents } from '../../utils/dom/keepEvents';
import type { ChoiceHost } from '../useOneChoice';
import { filterByTitle, listNotes, type NoteChoice } from './listNotes';
import { PickerList } from './PickerList';
import { usePicking } from './usePicking';

export interface NotePickerDialogProps extends NoteChoice, ChoiceHost<PageNote> {
  readonly open: boolean;
  /** A new whiteboard is always offered, a new text only with this. */
  readonly allowCreate?: boolean;
  /**
   * Without a title or description from outside, those of the chosen face are shown.
   */
  readonly title?: string;
  /** What choosing does. */
  readonly description?: string;
  readonly confirmText?: string;
}

const NOTES = { Icon: ZezarNoteIcon, title: '引用笔记', list: '笔记列表', empty: '暂无可引用的笔记' };
/**
 * The texts of each kind of picker. Where create is null, there is no button for making a new one.
 */
const FACES = {
  notes: { ...NOTES, description: '插入笔记卡片，标题与摘要随原笔记更新。', create: null },
  notesOrNew: {
    ...NOTES,
    description: '选择作为参考资料的笔记，或新建一篇。关联会保存为可跨设备打开的链接。',
    create: '新建并关联',
  },
  whiteboards: {
    Icon: ZezarWhiteboardIcon,
    title: '嵌入画布',
    list: '画布列表',
    empty: '还没有画布，从新建开始吧',
    description: '选择已有画布或新建一张，编辑会保存到原画布。',
    create: '新建并嵌入',
  },
};

/** Lets the user choose one of all notes or whiteboards, or make a new one. */
export function NotePickerDialog(props: NotePickerDialogProps) {
  // Each opening starts afresh, while a closing dialog keeps its face as it fades.
  const [opening, setOpening] = useState({ count: 0, isOpen: props.open });
  // Setting state while rendering makes React run this component again before it draws the
  // children, so an old query is never seen in a new opening. Only opening raises the count: false
  // to true turns 0 into 1 and remounts the picker, true to false leaves it at 1. On the second
  // pass both values are equal, which ends the repetition.
  if (opening.isOpen !== props.open) {
    setOpening({ count: opening.count + Number(props.open), isOpen: props.open });
  }
  return <Picker key={opening.count} {...props} />;
}

function Picker({
  open,
  allowCreate,
  title,
  description,
  confirmText = '插入',
  ...props
}: NotePickerDialogProps) {
  const { whiteboards = false, excludeId, onClose } = props;
  // whiteboards wins over allowCreate, which therefore matters for texts only.
  const face = FACES[whiteboards ? 'whiteboards' : allowCreate ? 'notesOrNew' : 'notes'];
  const [query, setQuery] = useState('');
  const [selectedId, setSelectedId] = useState<PageNote['id']>();
  const { isBusy, error, pick, pickNew } = usePicking(props);

  const all = useAllNotes(open);
  // Kept apart from the search below, so that typing doesn't filter and sort the whole store
  // again.
  const offered = useMemo(() => listNotes(all, { whiteboards, excludeId }), [all, whiteboards, excludeId]);
  const notes = useMemo(() => filterByTitle(offered, query), [offered, query]);
  // The index is -1 when nothing is selected or when the selected note has left the list.
  // notes[-1] is undefined, so the confirm button is then disabled.
  const selectedIndex = notes.findIndex(({ id }) => id === selectedId);
  const selected = notes[selectedIndex];

  const handleKey = (event: KeyboardEvent) => {
    // Other keys stay with the text field, and so do these three while an input method is
    // composing with them.
    if (isImeComposing(event) || !['Enter', 'ArrowDown', 'ArrowUp'].includes(event.key)) return;
    event.preventDefault();
    // Without a selection Enter takes the first match, so a search and Enter are enough. The
    // confirm button does need a selection.
    const wanted = selected ?? notes[0];
    if (event.key !== 'Enter') {
      // With nothing selected the index is -1, so down gives 0 and up gives -2, which is clamped
      // to 0: both land on the first row. On the last of five rows down gives 5 and is held at 4.
      // An empty list has no note at any index, and the selection stays undefined.
      const next = selectedIndex + (event.key === 'ArrowDown' ? 1 : -1);
      setSelectedId(notes[clamp(next, 0, notes.length - 1)]?.id);
    } else if (wanted) void pick(wanted);
  };

  // While busy the dialog gets no onClose, so Escape and a click outside can't close it in the
  // middle of handing a note over.
  return (
    <Dialog {...keepEvents} open={open} onClose={isBusy ? undefined : onClose} maxWidth="xs" fullWidth>
      <DialogTitle sx={{ display: 'flex', alignItems: 'center', gap: 1, fontSize: '16px', fontWeight: 700 }}>
        <face.Icon color="primary" fontSize="small" />
        {title ?? face.title}
      </DialogTitle>
      <DialogContent>
        <Typography variant="body2" color="textSecondary" sx={{ marginBottom: 1.5 }}>
          {description ?? face.description}
        </Typography>
        {error && (
          <Alert severity="error" sx={{ marginBottom: 1.5 }}>
            {error}
          </Alert>
        )}
        <TextField
          autoFocus
          fullWidth
          size="small"
          placeholder="搜索标题…"
          disabled={isBusy}
          value={query}
          onChange={({ target }) => {
            setQuery(target.value);
            // A selection made under the old query would otherwise survive if it still matched,
            // and Enter would take it instead of the new first match.
            setSelectedId(undefined);
          }}
          onKeyDown={handleKey}
        />
        <PickerList
          label={face.list}
          emptyText={query.trim() ? '没有找到匹配的内容' : face.empty}
          notes={notes}
          selectedIndex={selectedIndex}
          disabled={isBusy}
          onSelect={({ id }) => setSelectedId(id)}
          onPick={pick}
        />
      </DialogContent>
      <DialogActions>
        {face.create && (
          <Button disabled={isBusy} onClick={() => pickNew(query, whiteboards)} sx={{ marginRight: 'auto' }}>
            {face.create}
          </Button>
        )}
        <Button disabled={isBusy} onClick={onClose} sx={{ color: 'text.secondary' }}>
          取消
        </Button>
        <Button
          variant="contained"
          disabled={isBusy || !selected}
          startIcon={isBusy && <CircularProgress size={14} color="inherit" />}
          onClick={() => selected && pick(selected)}
        >
          {confirmText}
        </Button>
      </DialogActions>
    </Dialog>
  );
}
