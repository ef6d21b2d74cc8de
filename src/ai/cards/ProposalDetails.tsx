/*
 * Below the title of a waiting card stands what the user should know before agreeing, chosen by
 * the name of the tool. The arguments come from a model, so they pass through readers and
 * describing helpers on their way to the card. A review of similar memories is added behind the
 * details, whichever tool it is. A tool without a case here shows nothing beyond that.
 */
import Box from '@mui/material/Box';
import type { MemoryReview, PendingAction } from '../../../common/types/ai/conversation';
import { readRecords, readText } from '../actions/toolArguments';
import { CanvasPreview } from './CanvasPreview';
import type { CardProps } from './cardProps';
import {
  describeLostElements,
  describeRecord,
  listHeadings,
  listLabels,
  listOverwrittenFields,
} from './cardTexts';
import { TodoDetails } from './checklist/TodoDetails';
import { EditDiffPreview } from './EditDiffPreview';
import { BulletList, CardLine, WholeText } from './parts/cardParts';
import { NewText } from './parts/NewText';
import { readEditChanges } from './readEditChanges';
import { WebHostsWarning } from './WebHostsWarning';
import { WidgetPermissions } from './widget/WidgetPermissions';

type ProposalProps = Pick<CardProps, 'action' | 'cards' | 'compact'>;

/**
 * Further candidates are left out, to keep the card short.
 */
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
    // The overwritten fields and the warning stand outside the check for a preview, so they appear
    // even when there is none. The other waiting edits of the note go into the warning, because
    // two edits together can form an address that neither has alone.
    case 'edit_note':
      return (
        <>
          {preview && (
            <EditDiffPreview
              preview={preview}
              compact={compact}
              readChanges={() => readEditChanges(args ?? {})}
            />
          )}
          <BulletList items={listOverwrittenFields(args ?? {})} />
          <WebHostsWarning edit={args} otherEdits={otherEditsOfNote(action, cards)} />
        </>
      );
    case 'create_note':
      return (
        <>
          <BulletList items={listLabels(args ?? {})} />
          <NewText text={readText(args?.content)} />
          <WebHostsWarning texts={[readText(args?.content)]} />
        </>
      );
    case 'save_document':
      return (
        <>
          <BulletList items={listHeadings(args?.headings)} />
          <NewText text={readText(args?.content)} />
          <WebHostsWarning texts={[readText(args?.content)]} />
        </>
      );
    // `parent_id` has to come after the spread, or the value in the arguments would win over it.
    case 'create_todo':
      return <TodoDetails todo={{ ...args, parent_id: undefined }} />;
    // A new board and a changed one share the same details, the loss of elements included.
    case 'create_whiteboard':
    case 'update_whiteboard':
      return (
        <>
          <CardLine>{describeLostElements(args ?? {})}</CardLine>
          <CanvasPreview action={action} />
        </>
      );
    // The text appears here only if the summary doesn't already contain it in full.
    case 'add_memory':
      return <RestOfSummary text={readText(args?.content)} summary={summary} />;
    case 'update_memory':
      return <MemoryChange before={readText(args?.previous_content)} after={readText(args?.content)} />;
    case 'schedule_task':
      return <WholeText>{readText(args?.prompt)}</WholeText>;
    case 'update_widget':
      return (
        <>
          <RestOfSummary text={readText(args?.summary)} summary={summary} />
          <CardLine>会作用于这个组件的所有实例，数据保留，完成后可以撤销。</CardLine>
          <WidgetPermissions permissions={args?.permissions} />
        </>
      );
    case 'create_widget':
      // Only a card whose code has passed the check names a draft.
      return (
        <>
          <RestOfSummary text={readText(args?.widget_name)} summary={summary} />
          <CardLine>
            {args?.draft_id
              ? '已在沙箱里预跑通过，确认后固定到侧边栏。'
              : '生成后会先预览检查，有问题自动修复，完成后固定到侧边栏。'}
          </CardLine>
          <WidgetPermissions permissions={args?.permissions} />
        </>
      );
    // Without a widget name there is nothing to add, and no empty line is drawn.
    case 'create_widget_instance':
      return args?.widget_name ? <CardLine>{`组件：${readText(args.widget_name)}`}</CardLine> : null;
    // One line per record, joined into a single text.
    case 'add_widget_records':
      return <NewText text={readRecords(args?.records).map(describeRecord).join('\n')} />;
    default:
      return null;
  }
}

/** Those that the note doesn't hold yet. */
function otherEditsOfNote({ actionId, name, args }: PendingAction, cards: CardProps['cards'] = []) {
  // Ids are compared as numbers, so `'3'` and `3` mean the same note. Missing ids become NaN,
  // which equals nothing, so such edits never match each other. Failed and dismissed edits are
  // included, since only done ones are left out.
  return cards
    .filter((card) => card.actionId !== actionId && card.name === name && card.status !== 'done')
    .map((card) => card.args ?? {})
    .filter(({ id }) => Number(id) === Number(args?.id));
}

/** The summary has room for a short text only. */
function RestOfSummary({ text, summary }: { readonly text: string; readonly summary: string }) {
  // An empty text is contained in any summary, so it shows nothing.
  return summary.includes(text) ? null : <WholeText>{text}</WholeText>;
}

function MemoryChange({ before, after }: { readonly before: string; readonly after: string }) {
  // Shaped as a note edit with a single change, to get the same marking of differences. With a
  // total of 1 and one change listed nothing is left over, and without `readChanges` no button to
  // show more appears.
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
