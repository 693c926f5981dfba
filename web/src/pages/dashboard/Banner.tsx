/*
 * Lays out an icon, a titled text and action controls as one labelled section of the page, without
 * state of its own.
 */
import Box from '@mui/material/Box';
import Card from '@mui/material/Card';
import type SvgIcon from '@mui/material/SvgIcon';
import Typography from '@mui/material/Typography';
import type { ReactNode } from 'react';
import { Hint } from '#ui/Hint.tsx';
import { IconTile } from '#ui/IconTile.tsx';
import { WARM_GROUND } from './DashboardCard.tsx';

interface Props {
  icon: typeof SvgIcon;
  title: string;
  actions: ReactNode;
  /**
   * Adds the warm ground and the secondary border.
   */
  inviting?: boolean;
  children: ReactNode;
}

/** A card across the page that says one thing and offers what to do about it. */
export function Banner({ icon, title, actions, inviting, children }: Props) {
  // Boolean turns a missing `inviting` into false, because an sx array takes false as an entry but
  // its type does not take undefined. The text starts from 220px, so on a narrow card the actions
  // wrap below it.
  return (
    <Card
      component="section"
      aria-label={title}
      sx={[
        { display: 'flex', flexWrap: 'wrap', alignItems: 'center', gap: 1.5, p: 2 },
        Boolean(inviting) && { borderColor: 'secondary.main', backgroundImage: WARM_GROUND },
      ]}
    >
      <IconTile icon={icon} size={44} />
      <Box sx={{ flex: '1 1 220px', minWidth: 0 }}>
        <Typography component="h2" sx={{ fontWeight: 700 }}>
          {title}
        </Typography>
        <Hint component="div">{children}</Hint>
      </Box>
      {actions}
    </Card>
  );
}
