import ToggleButton from '@mui/material/ToggleButton';
import ToggleButtonGroup from '@mui/material/ToggleButtonGroup';
import type { Option } from './options.ts';

interface Props<Value> {
  value: NoInfer<Value>;
  onChange: (value: NoInfer<Value>) => void;
  /** The chosen button was pressed again. */
  onRelease?: () => void;
  options: readonly Option<Value>[];
  'aria-label'?: string;
  fullWidth?: boolean;
}

/** Two or three joined buttons, of which one is always chosen. */
export function ToggleChoice<const Value extends string>({ onChange, onRelease, options, ...group }: Props<Value>) {
  return (
    <ToggleButtonGroup
      {...group}
      exclusive
      size="small"
      color="primary"
      onChange={(_, chosen: Value | null) => (chosen === null ? onRelease?.() : onChange(chosen))}
      sx={{ width: group.fullWidth ? '100%' : 'fit-content', flexShrink: 0, bgcolor: 'background.paper' }}
    >
      {options.map(({ value, label }) => (
        <ToggleButton key={value} value={value} sx={{ px: 1.5, py: 0.75, lineHeight: 1.4, color: 'text.secondary' }}>
          {label}
        </ToggleButton>
      ))}
    </ToggleButtonGroup>
  );
}
