import ButtonBase from '@mui/material/ButtonBase';
import { alpha, type CSSObject } from '@mui/material/styles';
import Tooltip from '@mui/material/Tooltip';
import { type Editor, findParentNode } from '@tiptap/core';
import { memo } from 'react';
import { CALLOUT_TYPES } from '../../../markdown/dialect/calloutTypes';
import { readCalloutTag } from '../../extensions/calloutDecoration';
import { calloutAnchorRect } from '../anchors';
import { type EditorMenuProps, FloatingMenu } from '../FloatingMenu';

/** Changes the type of the callout with the caret. */
export function CalloutToolbar({ editor, containerRef }: EditorMenuProps) {
  const callout = editor.isFocused && findCallout(editor);
  if (!callout) return null;
  return (
    <FloatingMenu
      role="toolbar"
      aria-label="Callout"
      containerRef={containerRef}
      findAnchor={() => calloutAnchorRect(editor)}
      placement="top"
      offset={8}
      sx={{ borderRadius: '17px' }}
    >
      <TypeButtons editor={editor} current={callout.type} />
    </FloatingMenu>
  );
}

interface TypeButtonsProps {
  readonly editor: Editor;
  readonly current: string;
}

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

function findCallout({ state }: Editor) {
  const quote = findParentNode(({ type }) => type.name === 'blockquote')(state.selection);
  const tag = quote && readCalloutTag(quote.node);
  return tag && { type: tag.type, from: quote.start + 1 };
}

function changeType(editor: Editor, type: string): void {
  const callout = findCallout(editor);
  if (!callout || callout.type === type) return;
  const { tr, schema } = editor.state;
  const to = callout.from + `[!${callout.type}]`.length;
  editor.view.dispatch(tr.replaceWith(callout.from, to, schema.text(`[!${type}]`)));
}

function buttonSx(color: string): CSSObject {
  return {
    width: 24,
    height: 24,
    borderRadius: '50%',
    fontSize: '12px',
    color,
    '&:hover, &[aria-pressed="true"]': { backgroundColor: alpha(color, 0.16) },
    '&[aria-pressed="true"]': { boxShadow: `inset 0 0 0 1.5px ${color}` },
  };
}
