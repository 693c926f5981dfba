import type { SchoolShoe } from '@mirvo/domain/api/schools.ts';
import { useState } from 'react';
import { useDebounceValue } from '#platform/debounce.ts';
import { useT } from '#platform/messages.ts';
import { describePair } from '#topics/footwear/describePair.ts';
import { toOptions } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { TextInput } from '#ui/TextInput.tsx';

export const schoolShoeText = ({ articleNo, name, colour }: Pick<SchoolShoe, 'articleNo' | 'name' | 'colour'>) =>
  describePair({ articleNo, articleName: name, colour });

/** Whom a booking of this shoe is for, when the shoe says so. */
export const genderOf = (shoe: SchoolShoe) => (shoe.gender === 'ALL' ? undefined : shoe.gender);

interface TextProps {
  autoFocus?: boolean;
  value: string;
  onChange: (text: string) => void;
}

/** The season as typed, and as the lists follow it once typing has paused. */
export function useSeason() {
  const [value, onChange] = useState('');
  return { field: { value, onChange }, settled: useDebounceValue(value.trim(), 400) };
}

export function SeasonField(field: TextProps) {
  const t = useT();
  return (
    <TextInput
      label={t('crm.schools.season')}
      placeholder={t('crm.schools.seasonAll')}
      floatLabel
      maxLength={20}
      {...field}
    />
  );
}

/** A choice of the school's classes, or free text when it lists none. */
export function ClassField({ classes, ...field }: TextProps & { classes: readonly string[] }) {
  const t = useT();
  if (classes.length === 0) return <TextInput label={t('crm.schools.class')} maxLength={20} {...field} />;
  return <OptionSelect label={t('crm.schools.class')} options={toOptions(classes, String)} {...field} />;
}
