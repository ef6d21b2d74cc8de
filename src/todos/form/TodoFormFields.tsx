import Box from '@mui/material/Box';
import type { CSSObject, Theme } from '@mui/material/styles';
import TextField from '@mui/material/TextField';
import { type KeyboardEvent, type Ref, useCallback, useImperativeHandle, useRef } from 'react';
import { messagesZhCN } from '../../i18n/messagesZhCN';
import { StarIcon } from '../../icons/widgetIcons';
import { DueDateTimeField } from '../../ui/pickers/DueDateTimeField';
import { TagInput, type TagInputHandle } from '../../ui/tags/TagInput';
import type { GetTagSuggestions } from '../../ui/tags/useTagSuggestions';
import { isImeComposing } from '../../utils/dom/isImeComposing';
import { putCaretAtEnd } from '../../utils/dom/putCaretAtEnd';
import { FlagButton } from './FlagButton';
import { UrgentIcon } from './formIcons';
import { RepeatRuleSelector } from './RepeatRuleSelector';
import { TodoDescriptionEditor, type TodoDescriptionHandle } from './TodoDescriptionEditor';
import { NEW_TODO, type TodoFormValues } from './todoFormValues';
import type { FieldErrors } from './todoValidation';
import { type FormChangeListener, useFormChanges } from './useFormChanges';

export interface TodoFormHandle {
  /** Waits until the pictures of the description are stored, and fails when one could not be. */
  getValue(): Promise<TodoFormValues>;
  /** Tells of the last keys now. */
  handOver(): void;
}

interface TodoFormFieldsProps {
  readonly value: TodoFormValues;
  readonly onChange: FormChangeListener;
  /** Enter was pressed in the content field. */
  readonly onSubmit?: () => void;
  /**
   * 'create' focuses the content field and uses putCaretAtEnd on it; 'edit' leaves the focus where
   * it is.
   */
  readonly mode?: 'create' | 'edit';
  readonly errors?: FieldErrors;
  readonly getTagSuggestions?: GetTagSuggestions;
  /** With another one the description starts afresh. */
  readonly identity?: string;
  readonly ref?: Ref<TodoFormHandle>;
}

/** They are the same in every language. */
const TEXTS = messagesZhCN.todo.fields;

/** The fields with which a todo is written. Their values belong to the dialog around them. */
export function TodoFormFields({
  value,
  onChange,
  onSubmit,
  mode = 'create',
  errors = {},
  getTagSuggestions,
  identity = 'new',
  ref,
}: TodoFormFieldsProps) {
  const { getValues, change } = useFormChanges(value, onChange);
  // Keeps its identity as long as change does, so typing in another field does not render the
  // memoized description again.
  const describe = useCallback((description: string) => change({ description }), [change]);
  const editor = useRef<TodoDescriptionHandle>(null);
  const tags = useRef<TagInputHandle>(null);
  useImperativeHandle(ref, () => ({
    // The typed tag is taken first, then the description is awaited. The other values are read
    // after that wait, so edits made during it count. With ?? a description that was emptied stays
    // empty; only a missing editor falls back to the known value.
    getValue: async () => {
      tags.current?.takeTyped();
      const description = await editor.current?.getMarkdown();
      return { ...getValues(), description: description ?? getValues().description };
    },
    handOver: () => editor.current?.handOver(),
  }));

  return (
    <Box onKeyDown={keepUsedEscape} sx={{ display: 'flex', flexDirection: 'column', gap: '8px' }}>
      <TextField
        fullWidth
        autoFocus={mode === 'create'}
        inputRef={mode === 'create' ? putCaretAtEnd : undefined}
        name={mode === 'create' ? NEW_TODO : undefined}
        label={TEXTS.contentLabel}
        placeholder={TEXTS.contentPlaceholder}
        value={value.content}
        error={Boolean(errors.content)}
        helperText={errors.content}
        onChange={(event) => change({ content: event.target.value })}
        onKeyDown={(event) => event.key === 'Enter' && !isImeComposing(event) && onSubmit?.()}
      />
      <TodoDescriptionEditor
        key={identity}
        ref={editor}
        identity={identity}
        value={value.description}
        onChange={describe}
      />
      <FieldError message={errors.description} />
      <PriorityAndTags value={value} change={change} getTagSuggestions={getTagSuggestions} tagsRef={tags} />
      <FieldError message={errors.tags} />
      <Schedule value={value} change={change} />
      <FieldError message={errors.due_date ?? errors.due_time} />
    </Box>
  );
}

interface RowProps extends Pick<TodoFormFieldsProps, 'value' | 'getTagSuggestions'> {
  readonly change: (changed: Partial<TodoFormValues>) => void;
}

interface PriorityAndTagsProps extends RowProps {
  readonly tagsRef: Ref<TagInputHandle>;
}

/**
 * The tag input also gets the content and the description, joined by a line break, as the text its
 * suggestions can draw on. The trim removes the lone break that is left when both are empty.
 */
function PriorityAndTags({ value, change, getTagSuggestions, tagsRef }: PriorityAndTagsProps) {
  return (
    <Box data-todo-properties="priority-tags" sx={{ display: 'flex', flexWrap: 'wrap', gap: '8px' }}>
      <FlagButton
        label={TEXTS.importantLabel}
        icon={<StarIcon />}
        color="primary"
        isOn={value.is_important}
        onChange={(is_important) => change({ is_important })}
      />
      <FlagButton
        label={TEXTS.urgentLabel}
        icon={<UrgentIcon />}
        color="error"
        isOn={value.is_urgent}
        onChange={(is_urgent) => change({ is_urgent })}
      />
      <Box sx={tagsSx}>
        <TagInput
          ref={tagsRef}
          compact
          placeholder="添加标签"
          value={value.tags}
          getSuggestions={getTagSuggestions}
          noteContent={`${value.content}\n${value.description}`.trim()}
          onChange={(tags) => change({ tags })}
        />
      </Box>
    </Box>
  );
}

/**
 * While a rule repeats, the date can't be edited by hand, but the time can. The selector reports
 * either a rule or a rule with its due date, and both are partial changes, so change takes them as
 * they are.
 */
function Schedule({ value, change }: RowProps) {
  return (
    <Box
      data-todo-properties="schedule"
      sx={{ display: 'flex', flexWrap: 'wrap', gap: '8px', '& > :last-child': { flex: '2 1 150px' } }}
    >
      <DueDateTimeField
        compact
        dense
        dateLabel={TEXTS.dateLabel}
        timeLabel={TEXTS.timeLabel}
        dateValue={value.due_date}
        timeValue={value.due_time}
        disableDate={value.repeat_type !== 'none'}
        onDateChange={(due_date) => change({ due_date })}
        onTimeChange={(due_time) => change({ due_time })}
        sx={{ flex: '3 1 220px' }}
      />
      <RepeatRuleSelector compact value={value} onChange={change} />
    </Box>
  );
}

/**
 * Without a message it takes no place in the column. When one appears, the alert role has it
 * announced.
 */
function FieldError({ message }: { readonly message?: string }) {
  if (!message) return null;
  return (
    <Box role="alert" sx={{ paddingInline: '4px', fontSize: '12px', color: 'error.main' }}>
      {message}
    </Box>
  );
}

/** An Escape that closes the list of tags must not close the dialog as well. */
function keepUsedEscape(event: KeyboardEvent): void {
  // The field with the focus tells by aria-expanded whether its list is open. When it is closed,
  // Escape goes on to the dialog.
  const closesList = event.target instanceof Element && event.target.matches('[aria-expanded="true"]');
  if (event.key === 'Escape' && closesList) event.stopPropagation();
}

/**
 * Height, corners and colour are those of FlagButton, so the row looks even. The basis of 160px
 * lets the tags wrap to a line of their own when little room is left.
 */
function tagsSx({ custom }: Theme): CSSObject {
  return {
    flex: '1 1 160px',
    display: 'flex',
    alignItems: 'center',
    minWidth: 0,
    height: '34px',
    padding: '0 6px 0 10px',
    borderRadius: '8px',
    backgroundColor: custom.surface.control,
  };
}
