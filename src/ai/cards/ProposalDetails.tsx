import Box from '@mui/material/Box';
import type { MemoryReview, PendingAction } from '../../../common/types/ai/conversation';
import { readRecords, readText } from '../actions/toolArguments';
import type { CardProps } from './cardProps';
import { listHeadings, listOverwrittenFields, todoDescriptions } from './cardTexts';
import { EditDiffPreview } from './EditDiffPreview';
import { BulletList, CardLine, WholeText } from './parts/cardParts';
import { WebHostsWarning } from './WebHostsWarning';
import { WidgetPermissions } from './widget/WidgetPermissions';

type ProposalProps = Pick<CardProps, 'action' | 'cards' | 'compact'>;

const NAMED_MEMORIES = 2;

/** What helps to decide on a waiting card. */
export function ProposalDetails({ action, cards, compact }: ProposalProps) {
  return (
    <>
      <ToolDetails action={action} cards={cards} compact={compact} />
      {action.memoryReview?.summary && <SimilarMemories review={action.memoryReview} />}
    </>
  );
}

function ToolDetails({ action, cards, compact }: ProposalProps) {
  const { name, args, preview, summary } = action;
  switch (name) {
    case 'edit_note':
      return (
        <>
          {preview && <EditDiffPreview preview={preview} compact={compact} />}
          <BulletList items={listOverwrittenFields(args ?? {})} />
          <WebHostsWarning edit={args} otherEdits={otherEditsOfNote(action, cards)} />
        </>
      );
    case 'create_note':
      return <WebHostsWarning texts={[readText(args?.content)]} />;
    case 'save_document':
      return (
        <>
          <BulletList items={listHeadings(args?.headings)} />
          <WebHostsWarning texts={[readText(args?.content)]} />
        </>
      );
    case 'create_todo':
      return (
        <>
          <BulletList items={readRecords(args?.subtasks).map(({ content }) => readText(content))} />
          <WebHostsWarning texts={todoDescriptions(args ?? {})} />
        </>
      );
    case 'add_memory':
      return <NewMemory text={readText(args?.content)} summary={summary} />;
    case 'update_memory':
      return <MemoryChange before={readText(args?.previous_content)} after={readText(args?.content)} />;
    case 'schedule_task':
      return <WholeText>{readText(args?.prompt)}</WholeText>;
    case 'update_widget':
      return (
        <>
          <CardLine>会作用于这个组件的所有实例，数据保留，完成后可以撤销。</CardLine>
          <WidgetPermissions permissions={args?.permissions} />
        </>
      );
    case 'create_widget':
      // Only a card whose code has passed the check names a draft.
      return (
        <>
          <CardLine>
            {args?.draft_id
              ? '已在沙箱里预跑通过，确认后固定到侧边栏。'
              : '生成后会先预览检查，有问题自动修复，完成后固定到侧边栏。'}
          </CardLine>
          <WidgetPermissions permissions={args?.permissions} />
        </>
      );
    default:
      return null;
  }
}

/** Those that the note doesn't hold yet. */
function otherEditsOfNote({ actionId, name, args }: PendingAction, cards: CardProps['cards'] = []) {
  return cards
    .filter((card) => card.actionId !== actionId && card.name === name && card.status !== 'done')
    .map((card) => card.args ?? {})
    .filter(({ id }) => Number(id) === Number(args?.id));
}

/** The summary has room for a short one. */
function NewMemory({ text, summary }: { readonly text: string; readonly summary: string }) {
  return summary.includes(`「${text}」`) ? null : <WholeText>{text}</WholeText>;
}

function MemoryChange({ before, after }: { readonly before: string; readonly after: string }) {
  const change = { before, after, contextBefore: '', contextAfter: '' };
  return <EditDiffPreview preview={{ mode: 'partial', total: 1, changes: [change] }} />;
}

function SimilarMemories({ review: { summary, level, candidates } }: { readonly review: MemoryReview }) {
  return (
    <Box sx={{ display: 'grid', gap: '2px', paddingTop: '8px', borderTop: 1, borderColor: 'divider' }}>
      <CardLine tone={level === 'warning' ? 'warning' : undefined}>{summary}</CardLine>
      {candidates?.slice(0, NAMED_MEMORIES).map(({ id, content }) => (
        <CardLine key={id}>{`相似记忆：${content}`}</CardLine>
      ))}
    </Box>
  );
}
