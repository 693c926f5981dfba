import IconButton, { type IconButtonProps } from '@mui/material/IconButton';

/** An icon button of the app bar; the tooltip is also its accessible name. */
export function BarButton({ label, ...button }: IconButtonProps & { label: string }) {
  return <IconButton color="inherit" title={label} aria-label={label} {...button} />;
}
