import { useEffect, useState } from 'react';

/** The value as it stood once it had not changed for the delay. Pass a text or a memoised object. */
export function useDebounceValue<Value>(value: Value, delayMs = 300): Value {
  const [settled, setSettled] = useState(value);
  useEffect(() => {
    const timer = setTimeout(() => setSettled(value), delayMs);
    return () => clearTimeout(timer);
  }, [value, delayMs]);
  return settled;
}
