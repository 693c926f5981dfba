/*
 * A month field that keeps the text being typed apart from the month its parent holds.
 */
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { TextInput } from '#ui/TextInput.tsx';

export interface MonthProps {
  /** yyyy-mm */
  month: string;
  onMonth: (month: string) => void;
}

/**
 * Takes 2000-01 to 2099-12; an empty text or month 13 does not match.
 */
const WHOLE_MONTH = /^20\d\d-(0[1-9]|1[0-2])$/;

/** Reports only whole months; an emptied or half-typed one is dropped when the cursor leaves. */
export function MonthPicker({ month, onMonth }: MonthProps) {
  const t = useT();
  // Null means that `month` is shown. An empty draft is a real one, hence `??` below.
  const [draft, setDraft] = useState<string | null>(null);

  function type(typed: string) {
    setDraft(typed);
    if (WHOLE_MONTH.test(typed)) onMonth(typed);
  }

  return (
    <TextInput
      type="month"
      label={t('incentives.month')}
      floatLabel
      htmlInput={{ max: '2099-12' }}
      value={draft ?? month}
      onChange={type}
      onBlur={() => setDraft(null)}
      sx={{ minWidth: 170 }}
    />
  );
}
