/*
 * Lays out the common controls in their variants, sizes and states, so that the theme can be
 * judged by eye on one page. ControlSamples stacks the sections in order. Most controls are
 * uncontrolled and keep their own state; only the segmented controls and one pill button are
 * driven by state held here. Nothing is saved or sent anywhere.
 */
import Alert from '@mui/material/Alert';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Checkbox from '@mui/material/Checkbox';
import Chip from '@mui/material/Chip';
import CircularProgress from '@mui/material/CircularProgress';
import FormControlLabel from '@mui/material/FormControlLabel';
import IconButton from '@mui/material/IconButton';
import InputLabel from '@mui/material/InputLabel';
import MenuItem from '@mui/material/MenuItem';
import Paper from '@mui/material/Paper';
import Radio from '@mui/material/Radio';
import Select from '@mui/material/Select';
import Slider from '@mui/material/Slider';
import Switch from '@mui/material/Switch';
import TextField from '@mui/material/TextField';
import { useState } from 'react';
import {
  ZezarCalendarIcon,
  ZezarNoteIcon,
  ZezarSettingsIcon,
  ZezarTagIcon,
  ZezarTodoIcon,
} from '../icons/appIcons';
import { CloseIcon, PlusIcon } from '../icons/controlIcons';
import { pillButtonSx } from '../theme/pillButton';
import { CompactIconButton } from '../ui/CompactIconButton';
import { MenuRowButton } from '../ui/menus/MenuRowButton';
import { SegmentedControl } from '../ui/SegmentedControl';
import { Section } from './Section';

/**
 * Puts the name on the native input inside a Switch, Checkbox or Radio, because these samples have
 * no visible label to be named by.
 */
const named = (name: string) => ({ input: { 'aria-label': name } });

export function ControlSamples() {
  // "as const" keeps the severities as literal types. A plain string array would not fit the
  // severity prop. The numbers for elevation need no such help.
  return (
    <>
      <ButtonSamples />
      <SegmentSamples />
      <ToggleSamples />
      <FieldSamples />
      <ChipSamples />
      <Section title="Alerts and sheets">
        {(['success', 'info', 'warning', 'error'] as const).map((severity) => (
          <Alert key={severity} severity={severity}>
            提醒 {severity}
          </Alert>
        ))}
        {[0, 1, 2].map((elevation) => (
          <Paper key={elevation} elevation={elevation} sx={{ padding: '10px 16px' }}>
            elevation {elevation}
          </Paper>
        ))}
        <CircularProgress size={22} aria-label="Progress" />
      </Section>
    </>
  );
}

/**
 * Three variants with four buttons each make twelve, so a colour or disabled style that is off in
 * one variant stands out beside the others.
 */
function ButtonSamples() {
  // Buttons that hold just an icon have no text, so they carry an aria-label or a title. The 180px
  // box is narrow on purpose: the long row label has to cope with too little room between its two
  // icons.
  return (
    <Section title="Buttons">
      {(['contained', 'outlined', 'text'] as const).map((variant) => (
        <Box key={variant} sx={{ display: 'flex', gap: '8px' }}>
          <Button variant={variant}>新建笔记</Button>
          <Button variant={variant} size="small">
            Small
          </Button>
          <Button variant={variant} color="error">
            删除
          </Button>
          <Button variant={variant} disabled>
            Disabled
          </Button>
        </Box>
      ))}
      <IconButton aria-label="Settings">
        <ZezarSettingsIcon />
      </IconButton>
      <IconButton aria-label="Tag" size="small" color="primary">
        <ZezarTagIcon fontSize="small" />
      </IconButton>
      <CompactIconButton title="新建">
        <PlusIcon />
      </CompactIconButton>
      <CompactIconButton title="移除" size="sm" tone="danger">
        <CloseIcon />
      </CompactIconButton>
      <CompactIconButton title="Disabled" disabled>
        <PlusIcon />
      </CompactIconButton>
      <Box sx={{ width: '180px' }}>
        <MenuRowButton startIcon={<ZezarCalendarIcon />} endIcon={<PlusIcon />}>
          菜单行 Menu row with a long label
        </MenuRowButton>
        <MenuRowButton disabled startIcon={<ZezarNoteIcon />}>
          Disabled row
        </MenuRowButton>
      </Box>
    </Section>
  );
}

function SegmentSamples() {
  // The five controls share this one value, so a choice made in one shows in the others too. That
  // makes the sizes easy to compare in the same state.
  const [value, setValue] = useState('notes');
  // An icon may be given as a component or as a ready element; the second option uses an element
  // so that both ways are drawn. The last option is disabled and carries a tooltip that gives the
  // reason.
  const options = [
    { value: 'notes', label: '笔记', icon: ZezarNoteIcon },
    { value: 'todos', label: '待办', icon: <ZezarTodoIcon /> },
    { value: 'calendar', label: '日历', icon: ZezarCalendarIcon },
    { value: 'off', label: 'Disabled', icon: ZezarTagIcon, disabled: true, tooltip: '还没有标签' },
  ];
  // Options, value and handler are spread into each control, which leaves only the differing props
  // to read below. The value must stay one of those in options, or no segment would match it.
  const shared = { options, value, onChange: setValue };
  // The last control needs a parent of known width, here 360px, to show what filling it looks
  // like.
  return (
    <Section title="Segmented controls">
      <SegmentedControl {...shared} ariaLabel="Medium" />
      <SegmentedControl {...shared} ariaLabel="Small" size="small" />
      <SegmentedControl {...shared} ariaLabel="Icons" iconOnly />
      <SegmentedControl {...shared} ariaLabel="Small icons" iconOnly size="small" />
      <Box sx={{ width: '360px' }}>
        <SegmentedControl {...shared} ariaLabel="Full width" fullWidth />
      </Box>
    </Section>
  );
}

function ToggleSamples() {
  // Switches and checkboxes use defaultChecked, so they can be toggled without a handler. The
  // radios marked checked are controlled and stay chosen whatever is clicked, and no group ties
  // the radios together. The last slider moves in steps of 25, which puts its five stops exactly
  // on its five marks from 0 to 100.
  return (
    <Section title="Switches, boxes and sliders">
      {(['medium', 'small'] as const).map((size) => (
        <Box key={size} sx={{ display: 'flex', gap: '10px' }}>
          <Switch size={size} slotProps={named('Off')} />
          <Switch size={size} defaultChecked slotProps={named('On')} />
          <Switch size={size} disabled slotProps={named('Disabled')} />
          <Switch size={size} disabled defaultChecked slotProps={named('Disabled and on')} />
        </Box>
      ))}
      <Box>
        <Checkbox slotProps={named('Open')} />
        <Checkbox defaultChecked slotProps={named('Done')} />
        <Checkbox indeterminate slotProps={named('Partly done')} />
        <Checkbox disabled slotProps={named('Disabled')} />
        <Checkbox disabled defaultChecked slotProps={named('Disabled and done')} />
      </Box>
      <Box>
        <Radio slotProps={named('Free')} />
        <Radio checked slotProps={named('Chosen')} />
        <Radio disabled slotProps={named('Disabled')} />
        <Radio disabled checked slotProps={named('Disabled and chosen')} />
      </Box>
      <FormControlLabel control={<Checkbox defaultChecked />} label="记住我的选择" />
      <Slider aria-label="Opacity" defaultValue={40} valueLabelDisplay="auto" sx={{ width: '180px' }} />
      <Slider aria-label="Small" size="small" defaultValue={70} sx={{ width: '140px' }} />
      <Slider
        aria-label="With marks"
        defaultValue={50}
        step={25}
        marks={[0, 25, 50, 75, 100].map((value) => ({ value, label: `${value}%` }))}
        sx={{ width: '200px' }}
      />
    </Section>
  );
}

function FieldSamples() {
  // The fields cover filled, empty, error, disabled and default-size states. The Select is named
  // through labelId, which must equal the id of the InputLabel, and that id must be unique on the
  // whole page. Its default value has to match one of the menu items, or the box would start out
  // blank.
  return (
    <Section title="Fields">
      <TextField label="标题" defaultValue="春天的计划" size="small" />
      <TextField label="空字段" placeholder="写点什么" size="small" />
      <TextField label="错误" error defaultValue="?" helperText="无法读取" size="small" />
      <TextField label="Disabled" disabled size="small" />
      <TextField label="Medium" />
      <Box>
        <InputLabel id="sort">排序</InputLabel>
        <Select labelId="sort" defaultValue="changed" sx={{ minWidth: '160px' }}>
          <MenuItem value="changed">最近修改</MenuItem>
          <MenuItem value="created">创建时间</MenuItem>
          <MenuItem value="title">标题</MenuItem>
        </Select>
      </Box>
    </Section>
  );
}

function ChipSamples() {
  // Drives only the first pill, which starts switched on and flips with each click.
  const [isOn, setOn] = useState(true);
  // The empty handlers matter: a Chip draws its delete icon only when it has onDelete, and looks
  // and acts like a button only when it has onClick. The first pill calls pillButtonSx itself to
  // pass isOn along. The second hands the function over, and MUI calls it with the theme, so it
  // shows the look without that argument.
  return (
    <Section title="Chips and pills">
      <Chip label="默认" />
      <Chip label="Primary" color="primary" />
      <Chip label="Outlined" variant="outlined" />
      <Chip label="Error" color="error" size="small" />
      <Chip label="Deletable" onDelete={() => {}} />
      <Chip label="可点击" icon={<ZezarTagIcon />} onClick={() => {}} />
      <Chip label="已选中" color="primary" icon={<ZezarTagIcon />} onClick={() => {}} />
      <Button onClick={() => setOn(!isOn)} sx={(theme) => pillButtonSx(theme, isOn)}>
        今天
      </Button>
      <Button sx={pillButtonSx}>本周</Button>
    </Section>
  );
}
