/*
 * Shows one confirm or prompt question at a time and resolves it with the user's answer. The outer
 * component receives the question, remembers it for the fade-out and holds the typed text; the
 * body draws the field and the buttons and reports just yes or no. An answer first resolves the
 * question and then tells the owner, who passes the next question or none.
 */
import Button from '@mui/material/Button';
import Dialog from '@mui/material/Dialog';
import DialogActions from '@mui/material/DialogActions';
import DialogContent from '@mui/material/DialogContent';
import DialogTitle from '@mui/material/DialogTitle';
import TextField from '@mui/material/TextField';
import Typography from '@mui/material/Typography';
import { type KeyboardEvent, useState } from 'react';
import { flushSync } from 'react-dom';
import { cutText, inOneLine } from '../../../common/cutText';
import { LAYERS } from '../../theme/layers';
import { isImeComposing } from '../../utils/dom/isImeComposing';
import type { ConfirmEvent, PromptEvent } from './notify';

export type Question = ConfirmEvent | PromptEvent;

interface QuestionDialogProps {
  /** The one whose turn it is. */
  readonly question: Question | undefined;
  readonly onAnswered: (question: Question) => void;
}

export function QuestionDialog({ question, onAnswered }: QuestionDialogProps) {
  const [shown, setShown] = useState<Question>();
  // Raised with each new question and used as the key of the body, so that two questions of the
  // same type in a row don't share one mounted body.
  const [turn, setTurn] = useState(0);
  const [text, setText] = useState('');
  // The last question stays on screen while the dialog fades out.
  if (question && question !== shown) {
    // Set during the render and not in an effect, so that a new question is never drawn with the
    // text typed for the last one. Questions are compared by identity: an owner that built an
    // equal object on each render would reset the text each time.
    setShown(question);
    setTurn(turn + 1);
    setText(question.type === 'prompt' ? question.defaultValue : '');
  }

  // A confirm question gets true or false, a prompt gets the trimmed text or null: ' new name '
  // becomes 'new name', and cancelling gives null. Code that awaits the promise goes on only after
  // this function has ended, so the owner has been told by then.
  const answer = (isConfirmed: boolean) => {
    // While the dialog fades out the body is still there but the question is gone, so a late click
    // resolves nothing.
    if (!question) return;
    if (question.type === 'confirm') question.resolve(isConfirmed);
    else question.resolve(isConfirmed ? text.trim() : null);
    // At once, so that the dialog has given the focus back before the asking code goes on.
    flushSync(() => onAnswered(question));
  };

  return (
    <Dialog
      open={question !== undefined}
      // As with everything that opens over the page: a click outside takes what was entered, and Escape discards it.
      onClose={(_event, reason) => answer(reason === 'backdropClick' && hasEntered(question, text))}
      maxWidth="xs"
      fullWidth
      sx={{ zIndex: LAYERS.question }}
    >
      {/* Built anew for each question, so that the focus goes where it should start. */}
      {shown && <QuestionBody key={turn} question={shown} text={text} onType={setText} onAnswer={answer} />}
    </Dialog>
  );
}

function hasEntered(question: Question | undefined, text: string): boolean {
  // With 'old' on offer, a click outside discards 'old' and blanks but takes 'new'. For a confirm
  // question this is false, so a click outside means no.
  return question?.type === 'prompt' && text.trim() !== '' && text !== question.defaultValue;
}

interface QuestionBodyProps {
  readonly question: Question;
  readonly text: string;
  readonly onType: (text: string) => void;
  readonly onAnswer: (isConfirmed: boolean) => void;
}

function QuestionBody({ question, text, onType, onAnswer }: QuestionBodyProps) {
  const { title, message, confirmText, cancelText } = question;
  const isPrompt = question.type === 'prompt';
  // true gives a red confirm button and puts the focus on cancelling, 'mild' only changes the
  // colour to a warning, and a prompt is never dangerous.
  const danger = question.type === 'confirm' && question.danger;
  const isDangerous = danger === true;
  const calmColor = danger === 'mild' ? 'warning' : 'primary';
  const isMissing = isPrompt && text.trim() === '';
  const press = (event: KeyboardEvent) => {
    // A blank text blocks Enter just as it disables the confirm button, so a prompt can't be
    // confirmed with nothing.
    if (event.key !== 'Enter' || isImeComposing(event) || isMissing) return;
    // The answer can bring up the next question at once and move the focus to its button, which
    // this same key press must not trigger.
    event.preventDefault();
    onAnswer(true);
  };

  // The focus starts in the field of a prompt, on the cancel button, if there is one, of a
  // dangerous question, and on the confirm button otherwise.
  return (
    <>
      <DialogTitle sx={{ fontSize: '16px', fontWeight: 700 }}>{inOneLine(title)}</DialogTitle>
      {(message || isPrompt) && (
        <DialogContent>
          {message && (
            <Typography sx={{ fontSize: '14px', whiteSpace: 'pre-wrap', overflowWrap: 'anywhere' }}>
              {cutText(message, 5000)}
            </Typography>
          )}
          {isPrompt && (
            <TextField
              autoFocus
              // Who types at once replaces what is offered, but not their own words after a look at another window.
              onFocus={({ target }) => text === question.defaultValue && target.select()}
              fullWidth
              size="small"
              label={question.label || undefined}
              placeholder={question.placeholder}
              value={text}
              onChange={(event) => onType(event.target.value)}
              onKeyDown={press}
              sx={message ? { marginTop: '12px' } : undefined}
            />
          )}
        </DialogContent>
      )}
      <DialogActions>
        {cancelText && (
          <Button autoFocus={isDangerous} onClick={() => onAnswer(false)} sx={{ color: 'text.secondary' }}>
            {cancelText}
          </Button>
        )}
        <Button
          autoFocus={!isPrompt && !isDangerous}
          variant="contained"
          disableElevation
          color={isDangerous ? 'error' : calmColor}
          disabled={isMissing}
          onClick={() => onAnswer(true)}
        >
          {confirmText}
        </Button>
      </DialogActions>
    </>
  );
}
