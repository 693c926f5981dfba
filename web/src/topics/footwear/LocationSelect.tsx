/*
 * Offers the shop's locations as a select and draws nothing while fewer than two are listed, so
 * `onChange` cannot fire then and the caller must cope with an unset `value`.
 */
import { useLookupMasters } from '#platform/masters.ts';
import { useT } from '#platform/messages.ts';
import { namedOptions } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';

interface Props {
  label?: string;
  value: string | null | undefined;
  onChange: (locationId: string) => void;
}

/** A shop with one location is not asked for it. */
export function LocationSelect({ label, ...field }: Props) {
  const t = useT();
  const { locations } = useLookupMasters();
  if (locations.length < 2) return null;
  return <OptionSelect {...field} label={label ?? t('footwear.location')} options={namedOptions(locations)} />;
}
