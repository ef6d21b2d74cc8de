/*
 * Shows a row of round buttons, one for each callout type, at the title of the callout that holds
 * the selection, and rewrites its tag when one is pressed. The type isn't stored apart: it is read
 * from the tag in the text through findCallout, both for drawing and again on a press, so the text
 * remains the one source of it.
 */
import ButtonBase from '@mui/material/ButtonBase';
import { alpha, type CSSObject, styled } from '@mui/material/styles';
import Tooltip from '@mui/material/Tooltip';
import { type Editor, findParentNode } from '@tiptap/core';
import { memo } from 'react';
import { CALLOUT_TYPES } from '../../../markdown/dialect/calloutTypes';
import { readCalloutTag } from '../../extensions/calloutDecoration';
import { calloutTitleBox } from '../anchors';
import { BlockFrame, BlockFrameBar } from '../BlockFrame';
import type { EditorMenuProps } from '../FloatingMenu';

/** Changes the type of the callout with the caret. */
export function CalloutToolbar({ editor, containerRef }: EditorMenuProps) {
  const callout = editor.isFocused && findCallout(editor);
  if (!callout) return null;
  return (
    <BlockFrame editor={editor} containerRef={containerRef} findBox={() => calloutTitleBox(editor)}>
      <Bar role="toolbar" aria-label="Callout">
        <TypeButtons editor={editor} current={callout.type} />
      </Bar>
    </BlockFrame>
  );
}

interface TypeButtonsProps {
  readonly editor: Editor;
  readonly current: string;
}

/**
 * Memoized on the editor and the type, so typing within a callout doesn't draw the buttons and
 * their tooltips again.
 */
const TypeButtons = memo(function TypeButtons({ editor, current }: TypeButtonsProps) {
  return Object.entries(CALLOUT_TYPES).map(([type, { icon, color }]) => (
    <Tooltip key={type} title={type} placement="top">
      <ButtonBase
        aria-pressed={type === current}
        onClick={() => changeType(editor, type)}
        sx={buttonSx(color)}
      >
        {icon || '•'}
      </ButtonBase>
    </Tooltip>
  ));
});

/** The title is short, and leaves the rest of its line free. In a narrow text the buttons move together, and cover it in the end. */
const Bar = styled(BlockFrameBar)({
  position: 'absolute',
  top: '50%',
  right: 0,
  minWidth: 'min(100%, 320px)',
  maxWidth: 'calc(100% - 72px)',
  padding: 2,
  borderRadius: '15px',
  transform: 'translateY(-50%)',
});

/**
 * Looks at the innermost quote around the selection, so a plain quote inside a callout gives
 * nothing. The start of the quote lies before its first child, and one more step enters that
 * block, where the tag begins: a quote at the top of the document has start 1 and its tag at 2.
 */
function findCallout({ state }: Editor) {
  const quote = findParentNode(({ type }) => type.name === 'blockquote')(state.selection);
  const tag = quote && readCalloutTag(quote.node);
  return tag && { type: tag.type, from: quote.start + 1 };
}

function changeType(editor: Editor, type: string): void {
  // Found anew, because the positions may have changed since the buttons were drawn.
  const callout = findCallout(editor);
  if (!callout || callout.type === type) return;
  const { tr, schema } = editor.state;
  // The tag with its brackets is replaced and the rest of the title kept: "[!note]" has 7
  // characters, so from 2 it ends at 9.
  const to = callout.from + `[!${callout.type}]`.length;
  editor.view.dispatch(tr.replaceWith(callout.from, to, schema.text(`[!${type}]`)));
}

function buttonSx(color: string): CSSObject {
  return {
    width: 25,
    minWidth: 0,
    height: 24,
    borderRadius: '50%',
    fontSize: '12px',
    color,
    '&:hover, &[aria-pressed="true"]': { backgroundColor: alpha(color, 0.16) },
    '&[aria-pressed="true"]': { boxShadow: `inset 0 0 0 1.5px ${color}` },
  };
}
