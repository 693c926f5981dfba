import { isValidBp } from '@mirvo/domain/gst.ts';
import DeleteOutlinedIcon from '@mui/icons-material/DeleteOutlined';
import Box from '@mui/material/Box';
import Stack from '@mui/material/Stack';
import type { ReactNode } from 'react';
import { useT } from '#platform/messages.ts';
import { AddButton } from '#ui/AddButton.tsx';
import { orZero, type Binding } from '#ui/bindings.ts';
import { IconAction } from '#ui/IconAction.tsx';
import { IntegerField } from '#ui/IntegerField.tsx';
import { PercentField } from '#ui/PercentField.tsx';

// These leave `disabled` unset rather than false, so that a read-only section can still grey them.

export function AddRowButton({ label, full, onClick }: { label: string; full: boolean; onClick: () => void }) {
  return (
    <AddButton
      label={label}
      variant="outlined"
      disabled={full || undefined}
      onClick={onClick}
      sx={{ alignSelf: 'flex-start' }}
    />
  );
}

interface EditableRowProps {
  /** Left out on a row that must stay. */
  onRemove?: () => void;
  /** Further buttons, before Remove. */
  buttons?: ReactNode;
  children: ReactNode;
}

/** The fields of one row of a list, with its buttons at the end. */
export function EditableRow({ onRemove, buttons, children }: EditableRowProps) {
  const t = useT();
  return (
    <Box sx={{ display: 'flex', alignItems: 'flex-start', gap: 0.5, minWidth: 0 }}>
      <Box sx={{ flex: 1, minWidth: 0 }}>{children}</Box>
      {buttons}
      <IconAction
        label={t('settings.remove')}
        icon={DeleteOutlinedIcon}
        disabled={!onRemove || undefined}
        onClick={onRemove}
      />
    </Box>
  );
}

/** Frames a row whose fields take several lines on a phone. */
export function RowBox({ children }: { children: ReactNode }) {
  return <Stack sx={{ gap: 1, p: 1.5, pr: 0.5, border: 1, borderColor: 'divider', borderRadius: 1 }}>{children}</Stack>;
}

/** A share of something, which cannot be above 100 %. */
export function ShareField({ label, help, ...share }: Binding<number> & { label: string; help?: string }) {
  const t = useT();
  const valid = isValidBp(share.value);
  return (
    <PercentField
      label={label}
      error={!valid}
      helperText={valid ? help : t('settings.percentMax')}
      {...orZero(share)}
    />
  );
}

interface DaysFieldProps extends Binding<number> {
  label: string;
  help?: string;
  max?: number;
  error?: boolean;
}

export function DaysField({ label, help, max = 3650, error, ...days }: DaysFieldProps) {
  const t = useT();
  return (
    <IntegerField
      label={label}
      helperText={help}
      suffix={t('settings.days')}
      max={max}
      error={error}
      {...orZero(days)}
    />
  );
}
