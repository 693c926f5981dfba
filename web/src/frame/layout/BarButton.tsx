import IconButton, { type IconButtonProps } from '@mui/material/IconButton';
import Tooltip from '@mui/material/Tooltip';

/** An icon button of the app bar; the tooltip is also its accessible name. */
export function BarButton({ label, ...button }: IconButtonProps & { label: string }) {
  return (
    <Tooltip title={label} disableInteractive>
      <IconButton color="inherit" {...button} />
    </Tooltip>
  );
}
