/** What carries a name in a section of the settings, beside its rows with `data-setting-label`. */
export const OTHER_LABELS = 'label, .MuiInputLabel-root, h2, h3, h4, h5, h6, .MuiListItemText-primary';
