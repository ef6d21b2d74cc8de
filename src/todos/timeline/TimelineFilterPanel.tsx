/*
 * Draws the filter controls beside the timeline and writes each choice straight into the store.
 * The panel holds no state of its own: a control calls a store action, the filter changes, and the
 * panel is drawn again from it. Search, quick view, range and switches send just the field they
 * change, while types are toggled one by one. The tag section deals with the store itself.
 */
import Box from '@mui/material/Box';
import Checkbox from '@mui/material/Checkbox';
import FormControlLabel from '@mui/material/FormControlLabel';
import type { ReactNode } from 'react';
import { ZezarNoteIcon, ZezarTodoIcon, ZezarWhiteboardIcon } from '../../icons/appIcons';
import { RestoreIcon } from '../../icons/trashIcons';
import { normalizeTimelineTypes, TIMELINE_RANGE_OPTIONS } from '../../store/main/timelineFilter';
import { useStore } from '../../store/useStore';
import { CompactIconButton } from '../../ui/CompactIconButton';
import { FilterOptionChip } from '../../ui/filters/FilterOptionChip';
import { chipRowSx, FilterSection, filterPanelSx } from '../../ui/filters/FilterSection';
import { SearchField } from '../../ui/SearchField';
import { isFilterActive } from './model/filterItems';
import { TimelineTagFilter } from './TimelineTagFilter';

/**
 * `as const` keeps the values as literal types, so that what `Choices` hands to `onChoose` is
 * checked against the fields of the filter. 'all' is also what is shown as chosen when the filter
 * has no quick mode.
 */
const QUICK_MODES = [
  { value: 'all', label: '全部' },
  { value: 'open', label: '未处理' },
  { value: 'media', label: '有媒体' },
  { value: 'inbox', label: '待整理' },
] as const;

/**
 * The icons are elements made once when the module loads and used again at each draw.
 */
const TYPES = [
  { value: 'note', label: '笔记', icon: <ZezarNoteIcon /> },
  { value: 'whiteboard', label: '画布', icon: <ZezarWhiteboardIcon /> },
  { value: 'todo', label: '待办', icon: <ZezarTodoIcon /> },
] as const;

/**
 * Each name is a key of the filter: it reads the box's state and names the field to change. A new
 * entry therefore needs a boolean field of the same name there.
 */
const SWITCHES = [
  { name: 'showCompleted', label: '显示已完成待办' },
  { name: 'showFuture', label: '显示未来内容' },
] as const;

/** Beside the timeline: what it shows. */
export function TimelineFilterPanel() {
  // Takes the whole filter, so a change to any part of it redraws the panel.
  const filter = useStore((state) => state.timelineFilter);
  // Read without a subscription, as it is the filter that has to cause a redraw.
  const { setTimelineFilter: change, toggleTimelineType } = useStore.getState();
  return (
    <Box sx={panelSx}>
      <div>
        <PanelHead isActive={isFilterActive(filter)} />
        <SearchField
          label="搜索笔记 / 画布 / 待办 / 标签"
          value={filter.search}
          onChange={(search) => change({ search })}
        />
      </div>
      <FilterSection title="快捷视图">
        <Choices
          options={QUICK_MODES}
          selected={[filter.quickMode || 'all']}
          onChoose={(quickMode) => change({ quickMode })}
        />
      </FilterSection>
      <FilterSection title="只看">
        <Choices
          options={TYPES}
          selected={normalizeTimelineTypes(filter.types)}
          onChoose={toggleTimelineType}
        />
      </FilterSection>
      <FilterSection title="时间范围">
        <Choices
          options={TIMELINE_RANGE_OPTIONS}
          selected={[filter.dateRange]}
          onChoose={(dateRange) => change({ dateRange })}
        />
        <Box sx={{ display: 'grid', marginTop: '8px' }}>
          {SWITCHES.map(({ name, label }) => (
            <FormControlLabel
              key={name}
              label={label}
              checked={filter[name]}
              onChange={(_event, isOn) => change({ [name]: isOn })}
              control={<Checkbox size="small" sx={{ padding: '5px' }} />}
              sx={{ gap: '2px', marginLeft: '-5px', '& .MuiTypography-root': { fontSize: '13px' } }}
            />
          ))}
        </Box>
      </FilterSection>
      <TimelineTagFilter />
    </Box>
  );
}

/**
 * The reset button is there only while a filter is active, so its presence and the line under the
 * heading always agree.
 */
function PanelHead({ isActive }: { readonly isActive: boolean }) {
  return (
    <Box sx={{ display: 'flex', justifyContent: 'space-between', marginBottom: '10px' }}>
      <div>
        <Box component="h2" sx={{ margin: 0, fontSize: '15px', fontWeight: 650 }}>
          筛选
        </Box>
        <Box sx={{ fontSize: '12px', color: 'text.secondary' }}>
          {isActive ? '已应用筛选条件' : '查看完整时间轴'}
        </Box>
      </div>
      {isActive && (
        <CompactIconButton title="重置筛选" onClick={useStore.getState().resetTimelineFilter}>
          <RestoreIcon />
        </CompactIconButton>
      )}
    </Box>
  );
}

/**
 * `selected` is a list even where one value is chosen, so that both kinds of choice share one row:
 * the range passes a list of one, the types may pass several. Whether a click replaces or toggles
 * is up to `onChoose`.
 */
interface ChoicesProps<Value> {
  readonly options: readonly { readonly value: Value; readonly label: string; readonly icon?: ReactNode }[];
  readonly selected: readonly Value[];
  readonly onChoose: (value: Value) => void;
}

/**
 * `Value` is a string because it also serves as the React key, so the values within one row must
 * differ. The click passes on `option.value` itself, which keeps its narrow type.
 */
function Choices<Value extends string>({ options, selected, onChoose }: ChoicesProps<Value>) {
  return (
    <Box sx={chipRowSx}>
      {options.map((option) => (
        <FilterOptionChip
          {...option}
          key={option.value}
          isSelected={selected.includes(option.value)}
          onClick={() => onChoose(option.value)}
        />
      ))}
    </Box>
  );
}

/**
 * Stands below its use because it is read when the panel is drawn, after the module has run to its
 * end. The padding follows the spread so that it wins.
 */
const panelSx = { ...filterPanelSx, paddingRight: '8px' } as const;
