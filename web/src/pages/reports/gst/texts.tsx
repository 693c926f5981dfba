/*
 * Small pieces shared by the GST cards: spaced help text, a subsection heading with its help, and
 * a link that opens another report on the same dates.
 */
import type { DateRange } from '@mirvo/domain/dates.ts';
import ChevronRightIcon from '@mui/icons-material/ChevronRight';
import Button from '@mui/material/Button';
import Typography from '@mui/material/Typography';
import type { ReactNode } from 'react';
import { Link } from 'react-router';
import { Hint } from '#ui/Hint.tsx';

export function GstHelpText({ children }: { children: ReactNode }) {
  return <Hint spaced>{children}</Hint>;
}

/**
 * Renders an h3 and its help but does not wrap the content, which the caller places after it as a
 * sibling.
 */
export function Subsection({ title, help }: { title: string; help: string }) {
  return (
    <>
      <Typography component="h3" sx={{ mt: 2.5, fontSize: 15, fontWeight: 700 }}>
        {title}
      </Typography>
      <GstHelpText>{help}</GstHelpText>
    </>
  );
}

/** Opens a report on the return's period. */
export function ReportLink({ code, period, children }: { code: string; period: DateRange; children: ReactNode }) {
  // The code fills the :code part of the report route, and the dates travel in the query string.
  return (
    <Button
      component={Link}
      to={`/reports/${code}?from=${period.from}&to=${period.to}`}
      endIcon={<ChevronRightIcon />}
      sx={{ mt: 1, ml: -1, mr: 2 }}
    >
      {children}
    </Button>
  );
}
