import { NodeViewContent, NodeViewWrapper, type ReactNodeViewProps } from '@tiptap/react';
import { useState } from 'react';
import { flushSync } from 'react-dom';
import { textAttribute } from '../../schema/attributes';
import { CodeLanguagePicker } from './CodeLanguagePicker';
import { languageLabel } from './languages';

/** Code, with its language in the corner. */
export function CodeBlockView({ node, editor, updateAttributes }: ReactNodeViewProps) {
  const [anchor, setAnchor] = useState<HTMLElement | null>(null);
  const language = textAttribute(node, 'language') || null;
  const close = () => {
    // At once, because the open picker holds the focus.
    flushSync(() => setAnchor(null));
    editor.view.focus();
  };
  const choose = (id: string | null) => {
    close();
    // The first word behind a fence is read as its language, so further ones can't stay without it.
    updateAttributes(id ? { language: id } : { language: null, meta: '' });
  };

  return (
    <NodeViewWrapper as="pre" className="wysiwyg-code-block" spellCheck={false}>
      <button
        type="button"
        className="code-language"
        contentEditable={false}
        disabled={!editor.isEditable}
        aria-haspopup
        aria-expanded={anchor !== null}
        onMouseDown={(event) => event.preventDefault()}
        onClick={({ currentTarget }) => (anchor ? close() : setAnchor(currentTarget))}
      >
        {languageLabel(language)}
      </button>
      <NodeViewContent<'code'> as="code" />
      {anchor && (
        <CodeLanguagePicker anchorEl={anchor} currentLang={language} onSelect={choose} onClose={close} />
      )}
    </NodeViewWrapper>
  );
}
