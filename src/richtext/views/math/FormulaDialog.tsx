/*
 * Edits the LaTeX source of one formula in a modal dialog with a live preview. The raw text stays
 * in the draft state, and each render derives from it the formula without its delimiters, which
 * feeds the preview, the save button and the keyboard shortcut alike. The dialog doesn't unmount
 * itself: it reports through onSave or onClose, and its owner has to take it away.
 */
import Box from '@mui/material/Box';
import Chip from '@mui/material/Chip';
import Dialog from '@mui/material/Dialog';
import DialogContent from '@mui/material/DialogContent';
import DialogTitle from '@mui/material/DialogTitle';
import type { CSSObject, Theme } from '@mui/material/styles';
import TextField from '@mui/material/TextField';
import { type KeyboardEvent, useState } from 'react';
import { CODE_FONT } from '../../../theme/codeFont';
import { DialogButtons } from '../../../ui/DialogButtons';
import { useCloseOrAsk } from '../../../ui/notify/closeOrAsk';
import { isImeComposing } from '../../../utils/dom/isImeComposing';
import { keepEvents } from '../../../utils/dom/keepEvents';
import { putCaretAtEnd } from '../../../utils/dom/putCaretAtEnd';
import { Formula } from './Formula';
import { appendTemplate, MATH_TEMPLATES, stripMathDelimiters } from './formulaDraft';

interface FormulaDialogProps {
  readonly latex: string;
  readonly isBlock: boolean;
  readonly onSave: (latex: string) => void;
  readonly onClose: () => void;
}

export function FormulaDialog({ latex, isBlock, onSave, onClose }: FormulaDialogProps) {
  // The prop counts on the first render only. A latex that changes while the dialog is mounted
  // doesn't replace what is being typed.
  const [draft, setDraft] = useState(latex);
  // With `$$y$$` in the field, `y` is previewed and saved while the field keeps its signs. A draft
  // of blanks gives an empty string, which blocks both ways of saving.
  const formula = stripMathDelimiters(draft);
  const dismiss = useCloseOrAsk({ hasTyped: draft !== latex, close: onClose });
  const saveByKeys = (event: KeyboardEvent) => {
    // Enter alone stays a line break in the multiline field, and one that belongs to an IME
    // composition must not save.
    if (event.key !== 'Enter' || !(event.ctrlKey || event.metaKey) || isImeComposing(event)) return;
    // Comes before the check for a formula, so the shortcut's default is suppressed also when
    // there is nothing to save.
    event.preventDefault();
    if (formula) onSave(formula);
  };

  return (
    <Dialog {...keepEvents} open onClose={dismiss} disableRestoreFocus maxWidth="sm" fullWidth>
      <DialogTitle
        sx={{ fontSize: '16px', fontWeight: 700 }}
      >{`编辑${isBlock ? '独立' : '行内'}公式`}</DialogTitle>
      <DialogContent onKeyDown={saveByKeys}>
        <TextField
          autoFocus
          inputRef={putCaretAtEnd}
          fullWidth
          multiline
          margin="dense"
          minRows={isBlock ? 4 : 2}
          label="LaTeX 公式"
          helperText="支持直接粘贴 $…$、$$…$$ 或 LaTeX。Ctrl / ⌘ + Enter 保存。"
          value={draft}
          onChange={({ target }) => setDraft(target.value)}
          slotProps={{ htmlInput: { spellCheck: false, style: { fontFamily: CODE_FONT } } }}
        />
        <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: '8px', marginBlock: '12px' }}>
          {MATH_TEMPLATES.map((template) => (
            <Chip
              key={template.label}
              size="small"
              label={template.label}
              onMouseDown={(event) => event.preventDefault()}
              onClick={() => setDraft(appendTemplate(draft, template.latex))}
            />
          ))}
        </Box>
        <Box sx={previewSx}>
          <Formula latex={formula} isBlock={isBlock} />
        </Box>
      </DialogContent>
      <DialogButtons onCancel={onClose} disabled={!formula} onClick={() => onSave(formula)}>
        保存
      </DialogButtons>
    </Dialog>
  );
}

/**
 * The auto margin centres a formula that fits. One that is wider starts at the left edge and can
 * be scrolled, where centring by justify-content would put its beginning out of reach.
 */
function previewSx({ custom, palette }: Theme): CSSObject {
  return {
    display: 'flex',
    minHeight: '72px',
    padding: '12px 16px',
    overflowX: 'auto',
    borderRadius: `${custom.radius.md}px`,
    backgroundColor: custom.surface.inset,
    fontSize: '19px',
    color: palette.text.primary,
    '& > span': { margin: 'auto' },
    '& .math-error': { fontSize: '14px', color: palette.error.main },
  };
}
