/*
 * Shows one help topic as a fold-out panel with its steps, a tip and, where it can, a button to
 * the screen it explains. The texts are looked up by the topic's key, so a topic needs a title,
 * sub, steps and tip under `help.sections`. Rights and declared routes affect the button alone;
 * the instructions are there either way.
 */
import ExpandMoreIcon from '@mui/icons-material/ExpandMore';
import Accordion from '@mui/material/Accordion';
import AccordionDetails from '@mui/material/AccordionDetails';
import AccordionSummary from '@mui/material/AccordionSummary';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Typography from '@mui/material/Typography';
import { Link } from 'react-router';
import { tList, useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { useIsDeclaredRoute } from '#topics/navigation/declaredRoutes.ts';
import { Hint } from '#ui/Hint.tsx';
import { IconTile } from '#ui/IconTile.tsx';
import { THEME_COLOURS } from '#ui/theme.ts';
import type { HelpTopic } from './helpTopics.ts';

/**
 * MUI draws the line between accordions with `::before`. That is switched off for a plain bottom
 * border, which the last panel goes without.
 */
const PANEL = { '&::before': { display: 'none' }, '&:not(:last-child)': { borderBottom: 1, borderColor: 'divider' } };

export function TopicPanel({ topic: { key, icon, to, perm } }: { topic: HelpTopic }) {
  const t = useT();
  const { can } = useCurrentStaffRights();
  const isDeclared = useIsDeclaredRoute();
  // Ends up as a path, or as false or undefined when there is no right or no route, and then the
  // button is left out. For the `exchange` topic, if `/exchange` is not declared but
  // `/returns/new` is, the button opens `/returns/new`.
  const screen = can(...perm) && to.find(isDeclared);
  return (
    <Accordion disableGutters square elevation={0} sx={PANEL}>
      <AccordionSummary id={`help-${key}`} aria-controls={`help-${key}-steps`} expandIcon={<ExpandMoreIcon />}>
        <Box component="span" sx={{ display: 'flex', alignItems: 'center', gap: 1.5 }}>
          <IconTile icon={icon} />
          <span>
            <Typography component="span" sx={{ display: 'block', fontWeight: 600, lineHeight: 1.35 }}>
              {t(`help.sections.${key}.title`)}
            </Typography>
            <Hint component="span" sx={{ display: 'block' }}>
              {t(`help.sections.${key}.sub`)}
            </Hint>
          </span>
        </Box>
      </AccordionSummary>
      <AccordionDetails sx={{ pt: 0, pl: { sm: 8 } }}>
        <Typography
          component="ol"
          sx={{ m: 0, pl: 3, '& > li': { mb: 0.75 }, '& > li::marker': { color: 'primary.main', fontWeight: 700 } }}
        >
          {tList(`help.sections.${key}.steps`).map((step) => (
            <li key={step}>{step}</li>
          ))}
        </Typography>
        <Typography variant="body2" sx={{ mt: 1.5, p: 1.5, borderRadius: 1, bgcolor: THEME_COLOURS.tableHead }}>
          <b>{t('help.tip')}</b> {t(`help.sections.${key}.tip`)}
        </Typography>
        {screen && (
          <Button component={Link} to={screen} variant="outlined" sx={{ mt: 1.5 }}>
            {t('help.openScreen')}
          </Button>
        )}
      </AccordionDetails>
    </Accordion>
  );
}
