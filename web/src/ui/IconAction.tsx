import IconButton, { type IconButtonProps } from '@mui/material/IconButton';
import Tooltip from '@mui/material/Tooltip';
import type { ComponentType } from 'react';

interface Props extends Omit<IconButtonProps, 'children' | 'title'> {
  label: string;
  icon: ComponentType;
}

/** A button that shows only an icon. The label is its tooltip and its accessible name. */
export function IconAction({ label, icon: Icon, ...button }: Props) {
  return (
    <Tooltip title={label} disableInteractive>
      {/* A disabled button takes no pointer events, so the tooltip listens on a wrapper. */}
      <span aria-label={undefined}>
        <IconButton aria-label={label} {...button}>
          <Icon />
        </IconButton>
      </span>
    </Tooltip>
  );
}
