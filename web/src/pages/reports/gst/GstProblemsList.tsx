/*
 * Lists what stands in the way of the GST figures for a period, with links to the records
 * involved. The query is keyed by the period, so a new period reads a new list. `recordsOf` picks
 * the records for a problem, and `ProblemLine` makes the first one the target of the row and gives
 * a button to each. An empty list is shown as a success message.
 */
import type { GstProblem } from '@mirvo/domain/api/gst.ts';
import type { DateRange } from '@mirvo/domain/dates.ts';
import CheckCircleIcon from '@mui/icons-material/CheckCircle';
import WarningAmberIcon from '@mui/icons-material/WarningAmber';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Card from '@mui/material/Card';
import Typography from '@mui/material/Typography';
import { useQuery } from '@tanstack/react-query';
import { Link } from 'react-router';
import { tOr, useT } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { formatDateOrBlank, joinParts } from '#ui/format.ts';
import { ListRow } from '#ui/ListRow.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { gstProblemsQuery } from '../api.ts';
import { GstHelpText } from './texts.tsx';

/** Where the problem is mended comes first. */
function recordsOf({ articleId, customerId, invoiceId }: GstProblem) {
  const article = articleId && ({ label: 'openArticle', to: path`/stock/${articleId}` } as const);
  const customer = customerId && ({ label: 'openCustomer', to: path`/customers/${customerId}` } as const);
  const bill = invoiceId && ({ label: 'openBill', to: path`/invoices/${invoiceId}` } as const);
  // The first place goes to the article, else the customer, else the bill. The bill comes second
  // just when there is a customer too, so it can't appear twice. Customer and bill give both;
  // article, customer and bill give article and bill; article and bill without a customer give the
  // article alone. `flatMap` drops the places left empty.
  return [article || customer || bill, customer && bill].flatMap((record) => record || []);
}

function ProblemLine({ problem }: { problem: GstProblem }) {
  const t = useT();
  const { code, detail, number, date } = problem;
  // With no record to open, the row leads to the settings and has no buttons. A code without a
  // message of its own is worded by the OTHER text.
  const records = recordsOf(problem);
  return (
    <Box
      sx={{
        display: 'flex',
        flexWrap: 'wrap',
        alignItems: 'center',
        justifyContent: 'flex-end',
        '& + &': { borderTop: 1, borderColor: 'divider' },
      }}
    >
      <Box sx={{ flex: '1 1 260px', minWidth: 0 }}>
        <ListRow
          to={records[0]?.to ?? '/settings'}
          leading={<WarningAmberIcon color="warning" />}
          title={tOr(`reports.gstProblem.${code}`, t('reports.gstProblem.OTHER'), { detail })}
          sub={joinParts(number, formatDateOrBlank(date))}
        />
      </Box>
      {records.map(({ label, to }) => (
        <Button key={label} size="small" component={Link} to={to} sx={{ mr: 1 }}>
          {t(`reports.gst.${label}`)}
        </Button>
      ))}
    </Box>
  );
}

export function GstProblemsList({ period }: { period: DateRange }) {
  const t = useT();
  // `Loaded` hands over the answer once there is one, so the empty list tested below is a real
  // result and not a list still on its way.
  const query = useQuery(gstProblemsQuery(period));
  return (
    <SectionCard title={t('reports.gst.problemsTitle')}>
      <GstHelpText>{t('reports.gst.problemsHelp')}</GstHelpText>
      <Loaded query={query}>
        {({ problems }) =>
          problems.length === 0 ? (
            <Typography color="success" sx={{ display: 'flex', gap: 1, fontWeight: 600 }}>
              <CheckCircleIcon /> {t('reports.gst.noProblems')}
            </Typography>
          ) : (
            <Card sx={{ maxHeight: 420, overflowY: 'auto' }}>
              {problems.map((problem, index) => (
                <ProblemLine key={index} problem={problem} />
              ))}
            </Card>
          )
        }
      </Loaded>
    </SectionCard>
  );
}
