/*
 * Gathers what appears above the page: toasts, dialogs, menus, panels, a picture viewer and
 * pickers. Toasts and dialogs are plain function calls and need no state here, while menus, panels
 * and the picture viewer are controlled: a state value opens them, and their onClose sets it back
 * to null. The menu group owns the state of the draggable panel's material, but the panel keeps
 * its own position.
 */
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import { useRef, useState } from 'react';
import { ZezarNoteIcon, ZezarPinIcon, ZezarSettingsIcon, ZezarTodoIcon } from '../icons/appIcons';
import { CloseIcon } from '../icons/controlIcons';
import { CompactIconButton } from '../ui/CompactIconButton';
import { FloatingPanel } from '../ui/floatingPanel/FloatingPanel';
import type { PanelPosition } from '../ui/floatingPanel/panelPosition';
import { useDraggablePanel } from '../ui/floatingPanel/useDraggablePanel';
import { ImageLightbox } from '../ui/lightbox/ImageLightbox';
import type { ContextMenuAnchor } from '../ui/menus/AnchoredMenu';
import { IconMenuButton } from '../ui/menus/IconMenuButton';
import { ItemContextMenu } from '../ui/menus/ItemContextMenu';
import {
  confirmAction,
  notifyError,
  notifyInfo,
  notifySuccess,
  notifyWarning,
  notifyWithAction,
  promptInput,
} from '../ui/notify/notify';
import { DueDateTimeField } from '../ui/pickers/DueDateTimeField';
import { NotePickerSamples } from './NotePickerSamples';
import { Section } from './Section';
import wallpaper from './wallpaper.svg';

export function PopupSamples() {
  return (
    <>
      <NoticeSamples />
      <MenuSamples />
      <NotePickerSamples />
      <DateSamples />
    </>
  );
}

function NoticeSamples() {
  // The dialog is answered through a promise, and its result goes only to the console, so nothing
  // is moved or deleted by trying it.
  const confirm = () =>
    confirmAction({ title: '移到回收站', message: '《春天的计划》会在回收站里保留 30 天。' }).then(
      console.log,
    );
  // Covers the longer form: a line break inside the message, a confirm label of its own and the
  // danger flag.
  const confirmDanger = () =>
    confirmAction({
      title: '永久删除 3 篇笔记？',
      message: '删除后无法恢复。\n链接到它们的笔记会保留链接文字。',
      confirmText: '删除',
      danger: true,
    }).then(console.log);
  // Starts with a filled-in name, as renaming does, and logs whatever the promise resolves to.
  const prompt = () =>
    promptInput({ title: '重命名', label: '名称', defaultValue: '春天的计划', confirmText: '保存' }).then(
      console.log,
    );

  return (
    <Section title="Toasts and dialogs">
      <Button onClick={() => notifySuccess('笔记已保存')}>Success</Button>
      <Button onClick={() => notifyInfo('正在同步 12 篇笔记')}>Info</Button>
      <Button onClick={() => notifyWarning('3 个附件没有找到')}>Warning</Button>
      <Button onClick={() => notifyError('保存失败：磁盘已满')}>Error</Button>
      <Button
        onClick={() =>
          notifyWithAction('已移到回收站', { label: '撤销', onClick: () => notifySuccess('已恢复') })
        }
      >
        With action
      </Button>
      <Button variant="outlined" onClick={confirm}>
        Confirm
      </Button>
      <Button variant="outlined" onClick={confirmDanger}>
        Danger
      </Button>
      <Button variant="outlined" onClick={prompt}>
        Prompt
      </Button>
    </Section>
  );
}

function MenuSamples() {
  // Takes two shapes: an element to hang the menu on after a left click, or a point after a right
  // click. Null means that the menu is closed.
  const [anchor, setAnchor] = useState<ContextMenuAnchor | null>(null);
  const [view, setView] = useState('notes');
  // Holds the address of the picture, so one value says both whether the viewer is open and what
  // it shows.
  const [image, setImage] = useState<string | null>(null);
  // Both panel buttons share this state, so choosing 'frosted' while 'solid' is open changes the
  // material of the one panel instead of opening a second.
  const [panel, setPanel] = useState<'solid' | 'frosted' | null>(null);

  return (
    <Section title="Menus, panels and pictures">
      <Button
        variant="outlined"
        onClick={(event) => setAnchor({ el: event.currentTarget })}
        onContextMenu={(event) => {
          // Without this the browser's own context menu would open as well.
          event.preventDefault();
          // The coordinates count from the corner of the viewport, not of the page: a right click
          // at 200, 340 gives { x: 200, y: 340 } however far the page is scrolled.
          setAnchor({ x: event.clientX, y: event.clientY });
        }}
      >
        Context menu
      </Button>
      <ItemContextMenu
        anchor={anchor}
        onClose={() => setAnchor(null)}
        items={[
          { key: 'open', label: '在新窗口打开', icon: <ZezarNoteIcon fontSize="small" /> },
          { key: 'pin', label: '置顶', icon: <ZezarPinIcon fontSize="small" /> },
          { key: 'off', label: '导出', icon: <ZezarSettingsIcon fontSize="small" />, disabled: true },
          { key: 'line', divider: true },
          { key: 'delete', label: '删除', icon: <CloseIcon fontSize="small" />, danger: true },
        ]}
      />
      <IconMenuButton
        icon={<ZezarSettingsIcon fontSize="small" />}
        tooltip="视图"
        selectedValue={view}
        onSelect={setView}
        options={[
          { value: 'notes', label: '笔记', icon: ZezarNoteIcon },
          { value: 'todos', label: '待办', icon: ZezarTodoIcon },
        ]}
      />
      <Button variant="outlined" onClick={() => setPanel('solid')}>
        Solid panel
      </Button>
      <Button variant="outlined" onClick={() => setPanel('frosted')}>
        Frosted panel
      </Button>
      <PanelSample material={panel} onClose={() => setPanel(null)} />
      <Button variant="outlined" onClick={() => setImage(wallpaper)}>
        Picture
      </Button>
      <ImageLightbox src={image} onClose={() => setImage(null)} />
    </Section>
  );
}

interface PanelSampleProps {
  /**
   * Null closes the panel; it is not a third material.
   */
  readonly material: 'solid' | 'frosted' | null;
  readonly onClose: () => void;
}

/**
 * Stays mounted while the panel is closed, so the position state outlasts closing and opening.
 * With material null, the panel gets open as false, and 'solid' merely fills the prop, which is
 * still passed.
 */
function PanelSample({ material, onClose }: PanelSampleProps) {
  const panelRef = useRef<HTMLDivElement>(null);
  const [position, setPosition] = useState<PanelPosition | null>({ x: 420, y: 160 });
  // The hook needs the ref to the panel's element as well as the position and its setter. Its
  // handler sits on the header row alone, so a press on the text below does not start a drag.
  const { dragging, handleDragStart } = useDraggablePanel({ panelRef, position, setPosition });
  return (
    <FloatingPanel
      ref={panelRef}
      open={material !== null}
      material={material ?? 'solid'}
      position={position}
      width={320}
      ariaLabel="Panel"
    >
      <Box
        onMouseDown={handleDragStart}
        sx={{
          display: 'flex',
          justifyContent: 'space-between',
          alignItems: 'center',
          padding: '10px 10px 10px 14px',
          fontWeight: 600,
          cursor: dragging ? 'grabbing' : 'grab',
        }}
      >
        拖动我
        <CompactIconButton title="关闭" onClick={onClose}>
          <CloseIcon />
        </CompactIconButton>
      </Box>
      <Box sx={{ padding: '0 14px 16px', color: 'text.secondary', fontSize: '13px' }}>
        面板浮在页面之上，下面的内容仍然可以使用。
      </Box>
    </FloatingPanel>
  );
}

function DateSamples() {
  const [date, setDate] = useState('2026-02-14');
  const [time, setTime] = useState('');
  // All four fields read and write the same two values, so a date chosen in one shows at once in
  // the others, and the layouts can be compared with equal content.
  const shared = { dateValue: date, timeValue: time, onDateChange: setDate, onTimeChange: setTime };
  return (
    <Section title="Dates and times">
      <DueDateTimeField {...shared} sx={{ width: '360px' }} />
      <DueDateTimeField {...shared} dense sx={{ width: '300px' }} />
      <DueDateTimeField {...shared} dense compact sx={{ width: '240px' }} />
      <DueDateTimeField {...shared} dense disableDate sx={{ width: '300px' }} />
    </Section>
  );
}
