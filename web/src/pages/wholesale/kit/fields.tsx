/*
 * Two small form parts: a percentage field that stops at the whole, and a delete button with its
 * icon and label.
 */
import { BP_SCALE } from '@mirvo/domain/gst.ts';
import DeleteOutlinedIcon from '@mui/icons-material/DeleteOutlined';
import { useT } from '#platform/messages.ts';
import type { NumberFieldProps } from '#ui/DecimalField.tsx';
import { IconAction } from '#ui/IconAction.tsx';
import { PercentField } from '#ui/PercentField.tsx';

/** A discount or a commission, which cannot be more than the whole. */
export function ShareField(field: NumberFieldProps) {
  // The spread comes last, so a caller may pass a `max` of its own in place of the whole.
  return <PercentField max={BP_SCALE} {...field} />;
}

export function DeleteButton({ onClick }: { onClick: () => void }) {
  const t = useT();
  return <IconAction label={t('common.delete')} icon={DeleteOutlinedIcon} onClick={onClick} />;
}
