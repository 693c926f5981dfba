import { formatTime, readTime } from '@mirvo/domain/dates.ts';
import ClockIcon from '@mui/icons-material/Schedule';
import { useT } from '#platform/messages.ts';
import { MomentField, type MomentFieldProps } from './MomentField.tsx';

const FORM = 'hh:mm pm';

/** In every language as it can be typed. */
const clockText = (time: string) => time && formatTime(`2000-01-01T${time}`);

export function TimeField(field: MomentFieldProps) {
  const t = useT();
  return (
    <MomentField
      placeholder={FORM}
      inputMode="text"
      {...field}
      type="time"
      chooser={{ label: t('common.time'), icon: ClockIcon }}
      show={clockText}
      read={(text) => readTime(text) ?? ''}
      hint={() => FORM}
    />
  );
}
