import type { ChequeList, ChequeRow } from '@mirvo/domain/api/wholesale/money.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import { CHEQUE_STATUSES, CHEQUE_STEPS, type ChequeStatus, type ChequeStep } from '@mirvo/domain/wholesale.ts';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import MuiLink from '@mui/material/Link';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { Link } from 'react-router';
import { useT } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { useAddressFilter } from '#ui/address.ts';
import { DateField } from '#ui/DateField.tsx';
import { FilterBar } from '#ui/FilterBar.tsx';
import { FilterChips } from '#ui/FilterChips.tsx';
import { formatDate, joinParts } from '#ui/format.ts';
import { toOptions, withEmpty } from '#ui/options.ts';
import { Outdated } from '#ui/Outdated.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';
import { StatCard } from '#ui/StatCard.tsx';
import { StatGrid } from '#ui/StatGrid.tsx';
import type { Tone } from '#ui/tones.ts';
import { TwoLines } from '#ui/TwoLines.tsx';
import { Verdict } from '#ui/Verdict.tsx';
import { wholesaleQueries } from '../api.ts';
import { useWholesaleRights } from '../frame/rights.ts';
import { WholesaleLoaded } from '../frame/WholesaleErrorBox.tsx';
import { WholesaleFrame } from '../frame/WholesaleFrame.tsx';
import { numberColumn, paiseColumn } from '../kit/columns.tsx';
import { CreateButton } from '../kit/CreateButton.tsx';
import { WholesaleTable } from '../kit/WholesaleTable.tsx';
import { ChequeEntryDialog } from './ChequeEntryDialog.tsx';
import { ChequeStepDialog } from './ChequeStepDialog.tsx';

const CHEQUE_STATUS_FILTERS = CHEQUE_STATUSES.filter((status) => status !== 'CANCELLED');

const STEP_BUTTONS = [
  { step: 'deposit', label: 'wholesale.cheque.deposit', color: 'primary' },
  { step: 'clear', label: 'wholesale.cheque.clear', color: 'success' },
  { step: 'bounce', label: 'wholesale.cheque.bounce', color: 'error' },
  { step: 'cancel', label: 'wholesale.cheque.remove', color: 'error' },
] as const;

interface Step {
  cheque: ChequeRow;
  step: ChequeStep;
}

export function WholesaleChequesPage() {
  const t = useT();
  const [filter, setFilter] = useAddressFilter({ status: '', from: '', to: '' }, { status: CHEQUE_STATUS_FILTERS });
  const cheques = useQuery(wholesaleQueries.cheques(filter));
  const [adding, setAdding] = useState(false);
  const [step, setStep] = useState<Step | null>(null);
  const statuses = toOptions(CHEQUE_STATUS_FILTERS, (status) => t(`wholesale.status.cheque.${status}`));

  return (
    <WholesaleFrame>
      <PageHeader
        title={t('wholesale.cheque.title')}
        actions={<CreateButton label={t('wholesale.cheque.add')} onClick={() => setAdding(true)} />}
      />
      <Outdated when={cheques.isPlaceholderData}>
        {cheques.data?.totals && <ChequeTiles {...cheques.data.totals} />}
      </Outdated>
      <FilterBar>
        <FilterChips<string>
          dense
          options={withEmpty(t('common.all'), statuses)}
          value={filter.status}
          onChange={(status) => setFilter({ status })}
        />
        <DateField
          look="around"
          clearable
          label={t('wholesale.cheque.dateFrom')}
          value={filter.from}
          onChange={(from) => setFilter({ from })}
        />
        <DateField
          look="around"
          start={filter.from}
          clearable
          label={t('common.to')}
          value={filter.to}
          onChange={(to) => setFilter({ to })}
        />
      </FilterBar>
      <WholesaleLoaded query={cheques}>{({ rows }) => <ChequesTable rows={rows} onStep={setStep} />}</WholesaleLoaded>
      {adding && <ChequeEntryDialog onClose={() => setAdding(false)} />}
      {step && <ChequeStepDialog {...step} onClose={() => setStep(null)} />}
    </WholesaleFrame>
  );
}

function ChequeTiles({ pdc, inHand, deposited, cleared, bounced }: NonNullable<ChequeList['totals']>) {
  const t = useT();
  const tile = (status: ChequeStatus, paise: number, tone?: Tone) => (
    <StatCard label={t(`wholesale.status.cheque.${status}`)} value={formatRupees(paise, 0)} tone={tone} />
  );
  return (
    <StatGrid>
      {tile('PDC', pdc)}
      {tile('RECEIVED', inHand)}
      {tile('DEPOSITED', deposited)}
      {tile('CLEARED', cleared, 'success')}
      {tile('BOUNCED', bounced, bounced ? 'error' : 'default')}
    </StatGrid>
  );
}

function ChequesTable({ rows, onStep }: { rows: ChequeRow[]; onStep: (step: Step) => void }) {
  const t = useT();
  const { edit } = useWholesaleRights();

  function whenDue({ dueForDeposit, status, daysToDate: count }: ChequeRow) {
    if (dueForDeposit) return <Verdict bad>{t('wholesale.cheque.depositNow')}</Verdict>;
    return status === 'PDC' && count > 0 && t('wholesale.cheque.inDays', { count });
  }

  function buttons(cheque: ChequeRow) {
    const offered = STEP_BUTTONS.filter(({ step }) => CHEQUE_STEPS[step].from.includes(cheque.status));
    return (
      <Box sx={{ display: 'inline-flex', flexWrap: { xs: 'wrap', md: 'nowrap' }, gap: 0.75 }}>
        {offered.map(({ step, label, color }) => (
          <Button
            key={step}
            size="small"
            color={color}
            variant={step === 'deposit' && cheque.dueForDeposit ? 'contained' : 'outlined'}
            onClick={() => onStep({ cheque, step })}
          >
            {t(label)}
          </Button>
        ))}
      </Box>
    );
  }

  return (
    <WholesaleTable<ChequeRow>
      rows={rows}
      empty={t('wholesale.cheque.none')}
      alert={(cheque) => cheque.dueForDeposit || cheque.status === 'BOUNCED'}
      columns={[
        numberColumn(t('wholesale.cheque.no'), (cheque) => cheque.chequeNo, 'cheque'),
        paiseColumn(t('common.amount'), (cheque) => cheque.amount, { bold: true }),
        {
          label: t('wholesale.party.one'),
          text: (cheque) => cheque.customerName,
          node: (cheque) => (
            <MuiLink component={Link} to={path`/wholesale/parties/${cheque.customerId}?tab=cheques`}>
              {cheque.customerName}
            </MuiLink>
          ),
        },
        {
          label: t('wholesale.cheque.date'),
          text: (cheque) => cheque.chequeDate,
          node: (cheque) => <TwoLines main={formatDate(cheque.chequeDate)} sub={whenDue(cheque)} />,
          noWrap: true,
        },
        { label: t('wholesale.cheque.bank'), text: (cheque) => cheque.bank },
        {
          label: t('common.notes'),
          wideOnly: true,
          text: ({ bounceCharge, receiptNo, note }) =>
            joinParts(
              bounceCharge > 0 && `${t('wholesale.cheque.charge')} ${formatRupees(bounceCharge, 0)}`,
              receiptNo,
              note,
            ),
        },
        edit && { label: '', action: true, text: () => '', node: buttons },
      ]}
    />
  );
}
