/*
 * Gathers tags and a choice between adding and replacing for many notes, and hands both to
 * onConfirm; no note is changed here. The dialog around the form handles closing, while the form
 * inside holds what is chosen and typed, so it tells the dialog through a ref whether there are
 * tags that closing would lose. On each render the chosen tags and those still in the text field
 * are merged into one list, which feeds the warning about lost tags, the number on the button and
 * the answer.
 */
import Box from '@mui/material/Box';
import Checkbox from '@mui/material/Checkbox';
import Dialog from '@mui/material/Dialog';
import DialogContent from '@mui/material/DialogContent';
import DialogTitle from '@mui/material/DialogTitle';
import FormControlLabel from '@mui/material/FormControlLabel';
import Typography from '@mui/material/Typography';
import { type Ref, useImperativeHandle, useRef, useState } from 'react';
import type { TagRecord } from '../../../common/types/notes/tag';
import { ZezarTagIcon } from '../../icons/appIcons';
import { DialogButtons } from '../../ui/DialogButtons';
import type { MultiSelectReport } from '../../ui/lists/multiSelection';
import { closeOrAsk } from '../../ui/notify/closeOrAsk';
import { readTypedTags } from '../../utils/notes/tags';
import { ChosenTags } from './ChosenTags';
import { LostTags } from './LostTags';
import { NewTagField } from './NewTagField';
import { TagChoices } from './TagChoices';

/**
 * The tags hold no duplicates: the chosen ones come first, in the order of choosing, then those
 * only typed.
 */
export interface TagChoice {
  readonly tags: readonly string[];
  readonly replaceMode: boolean;
  readonly noteIds: MultiSelectReport['selectedIds'];
}

interface TagFormHandle {
  /** Some are chosen or typed. */
  readonly hasTags: boolean;
}

interface TagFormProps {
  readonly noteIds: TagChoice['noteIds'];
  readonly getAllTags: () => Promise<readonly TagRecord[]>;
  readonly onConfirm: (choice: TagChoice) => void;
  readonly onClose: () => void;
}

interface BatchTagDialogProps extends TagFormProps {
  readonly open: boolean;
  readonly title?: string;
}

/** Chooses tags for many notes at once. */
export function BatchTagDialog({ open, onClose, title = '批量设置标签', ...choice }: BatchTagDialogProps) {
  // Null while no form is mounted; the comparison with true below turns that into "nothing typed".
  const form = useRef<TagFormHandle>(null);
  // Escape and a click beside the dialog come through here. The cancel button gets onClose itself,
  // so it does not pass closeOrAsk.
  const dismiss = () => closeOrAsk({ hasTyped: form.current?.hasTags === true, close: onClose });
  return (
    // What is inside goes with the dialog, so each opening starts afresh.
    <Dialog open={open} onClose={dismiss} maxWidth="sm" fullWidth>
      <DialogTitle sx={{ display: 'flex', alignItems: 'center', gap: '10px' }}>
        <ZezarTagIcon fontSize="small" color="primary" />
        {title}
      </DialogTitle>
      <TagForm ref={form} onClose={onClose} {...choice} />
    </Dialog>
  );
}

function TagForm({
  onClose,
  onConfirm,
  noteIds,
  getAllTags,
  ref,
}: TagFormProps & { readonly ref: Ref<TagFormHandle> }) {
  const [chosen, setChosen] = useState<readonly string[]>([]);
  const [typed, setTyped] = useState('');
  const [replaceMode, setReplaceMode] = useState(false);
  // The notes are those of the opening: the window forgets them while the dialog fades out.
  const [count] = useState(noteIds.length);

  // Works on the latest list and not on that of the render, because the field for new tags calls
  // this once for each tag within a single event. A new tag goes to the end, and one that is
  // already there is taken out.
  const toggle = (tag: string) =>
    setChosen((tags) => (tags.includes(tag) ? tags.filter((other) => other !== tag) : [...tags, tag]));
  /** With those that were typed and not added. */
  const tags = [...new Set([...chosen, ...readTypedTags(typed)])];
  // Without a dependency list the handle is made anew after each render, so hasTags keeps up with
  // the typing.
  useImperativeHandle(ref, () => ({ hasTags: tags.length > 0 }));
  // Tags still in the text field count without being added first: with Work chosen and Home typed,
  // the answer is Work, Home.
  const confirm = () => {
    onConfirm({ tags, replaceMode, noteIds });
    onClose();
  };

  return (
    <>
      <DialogContent sx={{ display: 'flex', flexDirection: 'column', gap: '16px' }}>
        <Box>
          <Typography variant="body2" color="textSecondary">{`为 ${count} 个笔记设置标签`}</Typography>
          <FormControlLabel
            control={<Checkbox checked={replaceMode} onChange={(_event, isOn) => setReplaceMode(isOn)} />}
            label="替换现有标签（取消勾选则为添加标签）"
          />
          {replaceMode && <LostTags noteIds={noteIds} newTags={tags} />}
        </Box>
        <NewTagField text={typed} onType={setTyped} chosen={chosen} onAdd={toggle} />
        {chosen.length > 0 && <ChosenTags tags={chosen} onRemove={toggle} />}
        <TagChoices getAllTags={getAllTags} chosen={chosen} onToggle={toggle} />
      </DialogContent>
      <DialogButtons onCancel={onClose} disabled={tags.length === 0} onClick={confirm}>
        {`确认设置 (${tags.length} 个标签)`}
      </DialogButtons>
    </>
  );
}
