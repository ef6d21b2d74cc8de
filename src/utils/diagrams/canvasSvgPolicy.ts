import { findBridge } from '../../api/bridge';

/** Whether the assistant may draw with SVG. It may unless the user has switched that off. */
export async function isAiCanvasSvgAllowed(): Promise<boolean> {
  try {
    const answer = await findBridge()?.ai?.getConfig();
    return !answer?.success || answer.data?.canvasSvgEnabled !== false;
  } catch {
    return true; // Without an assistant there is no such setting.
  }
}
