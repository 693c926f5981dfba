import IconButton, { type IconButtonProps } from '@mui/material/IconButton';
import type { ComponentType } from 'react';

interface Props extends Omit<IconButtonProps, 'children' | 'title'> {
  label: string;
  icon: ComponentType;
}

/**
 * A button that shows only an icon. The label is its accessible name and its tooltip: the browser's own, since
 * the kit's would add 11 KiB to the first script.
 */
export function IconAction({ label, icon: Icon, ...button }: Props) {
  return (
    <IconButton title={label} aria-label={label} {...button}>
      <Icon />
    </IconButton>
  );
}
