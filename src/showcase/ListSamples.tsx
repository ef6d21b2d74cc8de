/*
 * Shows shared list, card, task-list and scrollbar styles on sample content. Task lists appear
 * twice, because the editor and the Markdown preview build different markup and each has its own
 * style object. The samples write that markup by hand, so a change to the class names or nesting
 * of the real markup has to be repeated here. Only the floating table scrollbar runs a hook; the
 * rest is static or keeps its state in the inputs.
 */
import Box from '@mui/material/Box';
import IconButton from '@mui/material/IconButton';
import List from '@mui/material/List';
import ListItemButton from '@mui/material/ListItemButton';
import ListItemIcon from '@mui/material/ListItemIcon';
import ListItemText from '@mui/material/ListItemText';
import Switch from '@mui/material/Switch';
import Typography from '@mui/material/Typography';
import { useRef } from 'react';
import { ZezarNoteIcon, ZezarPinIcon, ZezarWhiteboardIcon } from '../icons/appIcons';
import { CALLOUT_TYPES } from '../markdown/dialect/calloutTypes';
import { cardSurfaceSx, emptyStateCardSx, pluginCardSx } from '../ui/styles/cards';
import { rowInlineActionSx } from '../ui/styles/rowInlineActionSx';
import { scrollbarSx, thinScrollbarSx } from '../ui/styles/scrollbars';
import { sectionCaptionSx, sectionTitleSx, settingRowSx } from '../ui/styles/settings';
import { markdownTaskListSx, taskListSx } from '../ui/styles/taskLists';
import { useFloatingTableScrollbar } from '../ui/tableScrollbar/useFloatingTableScrollbar';
import { Section } from './Section';

export function ListSamples() {
  // Arrays in sx are merged in order, so the widths and padding given here win over the shared
  // card styles. The callouts are read from CALLOUT_TYPES, so a new type shows up without a change
  // here, in a grid of four columns.
  return (
    <>
      <Section title="Lists and cards" sx={{ alignItems: 'flex-start' }}>
        <RowSamples />
        <SettingSamples />
        <Box sx={[pluginCardSx(), { width: '180px', padding: '14px' }]}>Plugin card</Box>
        <Box sx={[cardSurfaceSx, { width: '180px', padding: '14px' }]}>Card surface</Box>
        <Box sx={[emptyStateCardSx, { width: '220px' }]}>还没有笔记</Box>
      </Section>
      <Section title="Task lists and callouts" sx={{ alignItems: 'flex-start', gap: '40px' }}>
        <EditorTasks />
        <PreviewTasks />
        <Box sx={{ display: 'grid', gridTemplateColumns: 'repeat(4, auto)', gap: '6px 16px' }}>
          {Object.entries(CALLOUT_TYPES).map(([type, { icon, color, label }]) => (
            <Box
              key={type}
              sx={{ borderLeft: `3px solid ${color}`, paddingLeft: '8px', color, fontWeight: 600 }}
            >
              {icon} {label}
            </Box>
          ))}
        </Box>
      </Section>
      <ScrollSamples />
    </>
  );
}

function RowSamples() {
  // The first row is selected and the second has the whiteboard icon, which shows both looks next
  // to plain rows. Titles double as React keys and must differ.
  return (
    <List sx={{ width: '280px' }}>
      {['春天的计划', '会议记录', '读书笔记'].map((title, index) => (
        <ListItemButton key={title} selected={index === 0} sx={rowInlineActionSx}>
          <ListItemIcon sx={{ minWidth: '34px' }}>
            {index === 1 ? <ZezarWhiteboardIcon fontSize="small" /> : <ZezarNoteIcon fontSize="small" />}
          </ListItemIcon>
          <ListItemText primary={title} secondary="昨天 · 三件要在四月之前做完的事" />
          <IconButton size="small" className="row-inline-action" aria-label="置顶">
            <ZezarPinIcon fontSize="small" />
          </IconButton>
        </ListItemButton>
      ))}
    </List>
  );
}

function SettingSamples() {
  // The text of a row is not a label element, so each switch repeats it as its aria-label. Only
  // the first one starts switched on.
  return (
    <Box sx={{ width: '300px' }}>
      <Typography sx={sectionTitleSx}>外观</Typography>
      <Typography variant="caption" sx={sectionCaptionSx}>
        颜色、背景与字号
      </Typography>
      {['跟随系统', '圣诞模式'].map((label, index) => (
        <Box key={label} sx={settingRowSx}>
          {label}
          <Switch defaultChecked={index === 0} slotProps={{ input: { 'aria-label': label } }} />
        </Box>
      ))}
    </Box>
  );
}

/** The markup of the rich-text editor's task items. */
function EditorTasks() {
  return (
    <Box component="ul" sx={[taskListSx, { margin: 0, '& p': { margin: '0.25rem 0' }, lineHeight: 1.7 }]}>
      <EditorTask text="写完提纲" isDone />
      <li data-checked="false">
        <TickBox />
        <div>
          <p>准备图片</p>
          <Box component="ul" sx={taskListSx}>
            <EditorTask text="选出封面" />
          </Box>
        </div>
        <span className="zezar-task-meta">
          <button type="button" className="zezar-task-badge">
            <span className="zezar-task-dot" style={{ background: '#ef4444' }} />
            <span className="is-overdue">3/14</span>
            <span className="zezar-task-link-icon" />
          </button>
        </span>
      </li>
      <li data-checked="false" className="is-missing">
        <TickBox />
        <div>
          <p>联系出版社</p>
        </div>
        <span className="zezar-task-meta">
          <button type="button" className="zezar-task-badge is-missing">
            待办已删除
          </button>
        </span>
      </li>
    </Box>
  );
}

function EditorTask({ text, isDone = false }: { readonly text: string; readonly isDone?: boolean }) {
  // React writes a boolean data attribute as the text "true" or "false", which matches the literal
  // values used in EditorTasks. It follows isDone, not the box: ticking the box changes the input
  // alone.
  return (
    <li data-checked={isDone}>
      <TickBox isDone={isDone} />
      <div>
        <p>{text}</p>
      </div>
      <span className="zezar-task-meta">
        <button type="button" className="zezar-task-promote">
          加入待办
        </button>
      </span>
    </li>
  );
}

function TickBox({ isDone = false }: { readonly isDone?: boolean }) {
  // The label wraps both the input and the empty span, so a click on the span toggles the input as
  // well. The span gives the styles something to draw on.
  return (
    <label>
      <input type="checkbox" defaultChecked={isDone} />
      <span />
    </label>
  );
}

/** The markup of rendered Markdown. */
function PreviewTasks() {
  // A plain function that returns markup, called inline so that the text follows the box directly
  // within the item. The spoken name comes from the starting state.
  const box = (isDone: boolean) => (
    <span className="task-list-checkbox">
      <input type="checkbox" defaultChecked={isDone} aria-label={isDone ? '已完成' : '未完成'} />
    </span>
  );
  return (
    <Box sx={markdownTaskListSx}>
      <ul className="contains-task-list">
        <li className="task-list-item" data-checked="true" data-todo-ref="1">
          {box(true)}整理资料
          <ul className="contains-task-list">
            <li className="task-list-item" data-checked="false">
              {box(false)}还没有做的小事
            </li>
            <li className="task-list-item" data-checked="true">
              {box(true)}做完的小事
            </li>
          </ul>
        </li>
        <li className="task-list-item" data-checked="false" data-todo-ref="2">
          {box(false)}给作者回信
        </li>
      </ul>
    </Box>
  );
}

function ScrollSamples() {
  const container = useRef<HTMLDivElement>(null);
  // The hook gets the ref object, not the element, because the ref is still null during the first
  // render. It is attached to the box around tableWrapper, not to the scrolling element itself.
  useFloatingTableScrollbar(container);
  // The same 24 labels serve as rows and as columns, which gives 24 × 24 = 576 cells. They are
  // unique, so they can also be the keys.
  const cells = Array.from({ length: 24 }, (_, index) => `第 ${index + 1} 列`);
  // The first box holds content 480px high in a height of 120px and scrolls only downwards. The
  // second is also 320px wide inside 200px, so both of its scrollbars show. In the table, nowrap
  // keeps the cells from shrinking, so 24 columns run far past the 420px container.
  return (
    <Section title="Scrollbars">
      {[thinScrollbarSx, scrollbarSx].map((sx, index) => (
        <Box
          key={index === 0 ? 'thin' : 'wide'}
          sx={[sx, { width: '200px', height: '120px', overflow: 'auto' }]}
        >
          <Box sx={{ width: index === 0 ? 'auto' : '320px', height: '480px' }}>
            {index === 0 ? 'Side list' : 'Editor pane'}
          </Box>
        </Box>
      ))}
      <Box ref={container} sx={{ width: '420px' }}>
        <Box className="tableWrapper" sx={{ overflowX: 'auto' }}>
          <table>
            <tbody>
              {cells.map((row) => (
                <tr key={row}>
                  {cells.map((cell) => (
                    <Box key={cell} component="td" sx={{ whiteSpace: 'nowrap', padding: '4px 10px' }}>
                      {cell}
                    </Box>
                  ))}
                </tr>
              ))}
            </tbody>
          </table>
        </Box>
      </Box>
    </Section>
  );
}
