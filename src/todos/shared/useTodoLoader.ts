import { type Dispatch, type SetStateAction, useCallback, useEffect, useRef, useState } from 'react';
import { hearOfTodos } from '../../store/todos/onTodosChanged';
import { useLatest } from '../../utils/hooks/useLatest';
import { gatherCalls } from '../../utils/time/gatherCalls';
import { NewestLoad } from './NewestLoad';

interface LoaderOptions<Data> {
  /** Until the first answer. */
  readonly initial: Data;
  /** What was asked for before the view was drawn. It counts as an answer. */
  readonly early?: () => Data | undefined;
  /** The host's counter: each change reloads. */
  readonly refreshTrigger?: number | string;
  /** Logs and shows it. What it answers takes the place of the data; with nothing, the data stay. */
  readonly onFailure: (error: unknown) => Data | undefined;
}

interface TodoLoader<Data> {
  readonly data: Data;
  readonly setData: Dispatch<SetStateAction<Data>>;
  /** There has been neither an answer nor a failure. The data of another `request` stay until the new ones are there. */
  readonly isFirstLoad: boolean;
  /** Any load is under way. */
  readonly isLoading: boolean;
  /** Stays the same and never fails. */
  readonly reload: () => Promise<void>;
}

/**
 * Keeps what a view shows of the todos fresh. It loads when `request` is another function (so memoise it) and whenever
 * todos may have changed. A burst of changes costs a few loads, and the newest request wins.
 */
export function useTodoLoader<Data>(
  request: () => Promise<Data>,
  { initial, early, refreshTrigger, onFailure }: LoaderOptions<Data>,
): TodoLoader<Data> {
  const [earlyData] = useState(early);
  const [data, setData] = useState(earlyData ?? initial);
  const [isLoading, setLoading] = useState(true);
  const [isAnswered, setAnswered] = useState(earlyData !== undefined);
  const latestOnFailure = useLatest(onFailure);
  const current = useRef<NewestLoad<Data> | null>(null);

  useEffect(() => {
    const onAnswer = (answer: Data | undefined) => {
      if (answer !== undefined) setData(answer);
      setAnswered(true);
    };
    const loader = new NewestLoad<Data>(request, {
      onAnswer,
      onFailure: (error) => onAnswer(latestOnFailure.current(error)),
      onBusyChange: setLoading,
    });
    current.current = loader;
    void loader.load();
    return () => loader.stop();
  }, [request, latestOnFailure]);

  const reload = useCallback(async () => current.current?.load(), []);
  useRefreshes(reload, refreshTrigger);
  return { data, setData, isFirstLoad: !isAnswered, isLoading, reload };
}

/** The host counts the same reasons, so both go into the same burst. */
function useRefreshes(reload: () => unknown, refreshTrigger: number | string | undefined): void {
  const [refresh] = useState(() => gatherCalls(reload));
  const seenTrigger = useRef(refreshTrigger);

  useEffect(() => {
    const stop = hearOfTodos(refresh);
    return () => {
      stop();
      refresh.cancel();
    };
  }, [refresh]);

  useEffect(() => {
    if (seenTrigger.current !== refreshTrigger) refresh();
    seenTrigger.current = refreshTrigger;
  }, [refresh, refreshTrigger]);
}
