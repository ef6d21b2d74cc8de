import { useEffect, useEffectEvent, useState } from 'react';

interface AnswerOptions<Answer> {
  /** Under this name a failure is logged. */
  readonly failure: string;
  /** What holds after a failure. */
  readonly fallback?: Answer;
  /** With another one it is asked again. Until then the former answer stays. */
  readonly occasion?: unknown;
}

/** The answer to what a view asks when it is drawn. Nothing before it comes. */
export function useAnswer<Answer>(
  ask: () => Promise<Answer>,
  { failure, fallback, occasion }: AnswerOptions<Answer>,
): Answer | undefined {
  const [answer, setAnswer] = useState<Answer>();
  const request = useEffectEvent(() =>
    ask().catch((error) => {
      console.error(`${failure}:`, error);
      return fallback;
    }),
  );
  useEffect(() => {
    let isWanted = true;
    void request().then((news) => isWanted && setAnswer(() => news));
    return () => {
      isWanted = false;
    };
  }, [occasion]);
  return answer;
}
