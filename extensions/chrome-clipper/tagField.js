const MOST_SUGGESTIONS = 8;

/**
 * Offers the known tags that fit what is being typed.
 *
 * @param {HTMLInputElement} field
 * @param {HTMLElement} holder
 * @param {readonly string[]} known
 */
export function suggestTags(field, holder, known) {
  const draw = () => {
    const names = field.value.split(/[,，]/).map((name) => name.trim());
    const typed = (names.pop() ?? '').toLowerCase();
    const fitting = known.filter((tag) => !names.includes(tag) && tag.toLowerCase().includes(typed));
    const buttons = fitting.slice(0, MOST_SUGGESTIONS).map((tag) => {
      const button = Object.assign(document.createElement('button'), { type: 'button', textContent: tag });
      button.onclick = () => {
        field.value = writeTags([...names, tag]);
        field.focus();
        draw();
      };
      return button;
    });
    holder.replaceChildren(...buttons);
  };
  field.oninput = draw;
  draw();
}

/**
 * With a comma at the end, ready for the next.
 *
 * @param {readonly string[]} tags
 */
export function writeTags(tags) {
  return tags.map((tag) => tag && `${tag}，`).join('');
}
