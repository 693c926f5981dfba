import { useEffect, useEffectEvent, useState } from 'react';

/**
 * The text of a search box, a step ahead of the `value` that its list is filtered by. `committed` and `onChange` get
 * the trimmed text when typing has paused, or at once through `commit`.
 */
export function useTypedText(value: string, onChange: (text: string) => void, pauseMs: number) {
  const [text, setText] = useState(value);
  const [committed, setCommitted] = useState(value.trim());
  const [seenValue, setSeenValue] = useState(value);
  if (value !== seenValue) {
    setSeenValue(value);
    // The box's own text may come back after more has been typed; only a change from elsewhere replaces it.
    if (value.trim() !== committed) {
      setCommitted(value.trim());
      setText(value);
    }
  }

  function report(typed: string) {
    setCommitted(typed.trim());
    onChange(typed.trim());
  }

  const reportAfterPause = useEffectEvent(report);
  useEffect(() => {
    if (text.trim() === committed) return;
    const timer = setTimeout(() => reportAfterPause(text), pauseMs);
    return () => clearTimeout(timer);
  }, [text, committed, pauseMs]);

  function commit(typed: string) {
    setText(typed.trim());
    report(typed);
  }

  return { text, setText, committed, commit };
}
