/*
 * A button stands here until it is clicked, then the picture of the proposed board takes its
 * place. Only that click loads the engine and checks the proposal. After a failure the button
 * remains, so the user can try again.
 */
import Box from '@mui/material/Box';
import { useState } from 'react';
import type { PendingAction } from '../../../common/types/ai/conversation';
import { notifyError } from '../../ui/notify/notify';
import { ShowAllButton } from './parts/cardParts';

/** The whole board as it would be after the yes. */
export function CanvasPreview({ action: { name, args, context } }: { readonly action: PendingAction }) {
  const [image, setImage] = useState<string>();
  if (image) return <Box component="img" src={image} alt="画布预览" sx={imageSx} />;
  const draw = async () => {
    // The canvas engine is large, and conversations do without it.
    const { checkCanvasProposal } = await import('../../utils/diagrams/canvasCheck');
    const drawn = await checkCanvasProposal({ name, args, actionContext: context, wantImage: true });
    // The check may pass and still yield no image, so that case has a message of its own.
    if (drawn.ok && drawn.image) setImage(drawn.image);
    else notifyError(`无法显示预览：${drawn.ok ? '图片转换失败' : drawn.error}`);
  };
  return <ShowAllButton onClick={draw}>显示预览</ShowAllButton>;
}

const imageSx = {
  display: 'block',
  maxWidth: '100%',
  maxHeight: 320,
  margin: '0 auto',
  border: 1,
  borderColor: 'divider',
  borderRadius: '8px',
} as const;
