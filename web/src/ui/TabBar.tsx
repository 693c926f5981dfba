import Tab from '@mui/material/Tab';
import Tabs from '@mui/material/Tabs';
import { labelWithCount, type Option } from './options.ts';

interface Props<Value> {
  value: Value;
  onChange: (value: Value) => void;
  options: readonly (Option<NoInfer<Value>> & { count?: number | null })[];
  fullWidth?: boolean;
  /** Shows the scroll arrows on a phone too. */
  allowScrollButtonsMobile?: boolean;
}

/** Equal shares of a phone's width would run the longer words of Tamil into one another. */
const SHARED_BY_LENGTH = { flexBasis: 'auto', minWidth: 0, px: 1 };

/** The arrows lie over the ends of the bar. Beside it, they would come late and push the chosen tab out of sight. */
const WITH_ARROWS = {
  position: 'relative',
  '& .MuiTabs-scroller': { scrollPaddingInline: '40px' },
  '& .MuiTabs-scrollButtons': {
    position: 'absolute',
    insetBlock: 0,
    left: 0,
    zIndex: 1,
    bgcolor: 'background.default',
    '&:not(.Mui-disabled)': { opacity: 1 },
  },
  '& .MuiTabs-scroller + .MuiTabs-scrollButtons': { left: 'auto', right: 0 },
};

export function TabBar<Value extends string>({ value, onChange, options, fullWidth, ...tabs }: Props<Value>) {
  return (
    <Tabs
      {...tabs}
      value={options.some((option) => option.value === value) && value}
      onChange={(_, chosen: Value) => onChange(chosen)}
      variant={fullWidth ? 'fullWidth' : 'scrollable'}
      sx={{ mb: 2, borderBottom: 1, borderColor: 'divider', ...WITH_ARROWS }}
    >
      {options.map((option) => (
        <Tab
          key={option.value}
          value={option.value}
          disabled={option.disabled}
          label={labelWithCount(option.label, option.count)}
          sx={{ flexDirection: 'row', whiteSpace: 'pre-wrap', ...(fullWidth && SHARED_BY_LENGTH) }}
        />
      ))}
    </Tabs>
  );
}
