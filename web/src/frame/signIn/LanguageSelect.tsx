/*
 * Offers the interface languages in a select, whose value and change handler override those passed
 * in.
 */
import { LANGUAGES } from '@mirvo/domain/languages.ts';
import { setLanguage, useLanguage } from '#platform/messages.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import type { FieldProps } from '#ui/TextInput.tsx';

/**
 * Marking each name with its own language lets a screen reader pronounce it properly.
 */
const OPTIONS = LANGUAGES.map(({ code, label }) => ({ value: code, label: <span lang={code}>{label}</span> }));

/** Switches the interface language as soon as one is chosen. */
export function LanguageSelect(field: FieldProps) {
  return <OptionSelect {...field} value={useLanguage()} onChange={setLanguage} options={OPTIONS} />;
}
