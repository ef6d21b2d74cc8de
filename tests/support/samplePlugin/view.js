/**
 * Shows an alert with the note id of the host store's current graph focus request.
 */
const { React, Mui, Icons, store } = window.__zezarHost__;

export default function Graph() {
  const request = store.useStore((state) => state.graphFocusRequest);
  return React.createElement(
    Mui.Alert,
    { icon: React.createElement(Icons.Article) },
    `图谱中的笔记 ${request?.noteId}`,
  );
}
