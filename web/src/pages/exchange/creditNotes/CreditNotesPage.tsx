import type { CreditNoteRow, CreditNoteSums } from '@mirvo/domain/api/creditNotes.ts';
import { daysAgoIst, todayIst } from '@mirvo/domain/dates.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import SwapHorizIcon from '@mui/icons-material/SwapHoriz';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import { useQuery } from '@tanstack/react-query';
import { Link } from 'react-router';
import { useT } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { useInvalidateOnSocketEvents } from '#platform/socket.ts';
import { pairsText } from '#topics/footwear/labels.ts';
import { useAddressFilter } from '#ui/address.ts';
import { ChoiceChips } from '#ui/ChoiceChips.tsx';
import { DataTable } from '#ui/DataTable.tsx';
import { EmptyState } from '#ui/EmptyState.tsx';
import { formatDate, joinParts } from '#ui/format.ts';
import { ListRow } from '#ui/ListRow.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { toOptions } from '#ui/options.ts';
import { PageHeader } from '#ui/PageHeader.tsx';
import { Pager } from '#ui/Pager.tsx';
import { SearchBox } from '#ui/SearchBox.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { StatCard } from '#ui/StatCard.tsx';
import { StatGrid } from '#ui/StatGrid.tsx';
import { TwoLines } from '#ui/TwoLines.tsx';
import { CREDIT_NOTE_LISTS, CREDIT_NOTE_VIEW_CHOICES, creditNoteListQuery, type CreditNoteFilter } from '../api.ts';
import { ExchangeDateRange } from '../ExchangeDateRange.tsx';
import { customerText } from '../texts.ts';
import { CreditNoteStatusChip } from './CreditNoteStatusChip.tsx';

export function CreditNotesPage() {
  const t = useT();
  const [filter, change] = useAddressFilter<CreditNoteFilter>(
    { from: daysAgoIst(29), to: todayIst(), q: '', show: 'ALL', page: 1 },
    { show: CREDIT_NOTE_VIEW_CHOICES },
  );
  const list = useQuery(creditNoteListQuery(filter));
  const lists = [CREDIT_NOTE_LISTS];
  useInvalidateOnSocketEvents({
    'creditNote.created': lists,
    'creditNote.cancelled': lists,
    'creditNote.changed': lists,
  });

  return (
    <>
      <PageHeader
        title={t('exchange.cn.title')}
        back="/exchange"
        actions={
          <Button variant="contained" startIcon={<SwapHorizIcon />} component={Link} to="/exchange">
            {t('exchange.cn.new')}
          </Button>
        }
      />
      <SectionCard dense>
        <Box sx={{ display: 'flex', flexWrap: 'wrap', alignItems: 'center', gap: 1.5 }}>
          <Box sx={{ width: '100%' }}>
            <ExchangeDateRange value={filter} onChange={change} />
          </Box>
          <SearchBox
            placeholder={t('exchange.cn.search')}
            value={filter.q}
            onChange={(q) => change({ q })}
            sx={{ flex: '1 1 240px', maxWidth: { sm: 420 } }}
          />
          <ChoiceChips
            aria-label={t('common.status')}
            options={toOptions(CREDIT_NOTE_VIEW_CHOICES, (show) => t(`exchange.cn.show.${show}`))}
            value={filter.show}
            onChange={(show) => change({ show })}
          />
        </Box>
      </SectionCard>
      <Loaded query={list}>
        {({ rows, total, sums }) => (
          <>
            {sums && <SumCards {...sums} />}
            <CreditNoteTable notes={rows} />
            {filter.show !== 'UNUSED' && (
              <Pager withRange page={filter.page} total={total} onChange={(page) => change({ page })} />
            )}
          </>
        )}
      </Loaded>
    </>
  );
}

function SumCards({ activeCount, total, pairs, exchange, refund, balance }: CreditNoteSums) {
  const t = useT();
  return (
    <StatGrid>
      <StatCard
        label={t('exchange.cn.sumTotal', { count: activeCount })}
        value={formatRupees(total, 0)}
        sub={pairsText(pairs)}
      />
      <StatCard label={t('exchange.cn.sumExchange')} value={formatRupees(exchange, 0)} />
      <StatCard label={t('exchange.cn.sumRefund')} value={formatRupees(refund, 0)} tone="error" />
      <StatCard label={t('exchange.cn.sumBalance')} value={formatRupees(balance, 0)} tone="success" />
    </StatGrid>
  );
}

const linkTo = ({ id }: CreditNoteRow) => path`/exchange/credit-notes/${id}`;

function CreditNoteTable({ notes }: { notes: CreditNoteRow[] }) {
  const t = useT();
  return (
    <DataTable
      label={t('exchange.cn.title')}
      rows={notes}
      rowLink={linkTo}
      rowTone={(note) => note.status === 'CANCELLED' && 'muted'}
      empty={<EmptyState title={t('exchange.cn.empty')} sub={t('exchange.cn.emptySub')} />}
      columns={[
        { header: t('exchange.cn.no'), noWrap: true, cell: (note) => note.number },
        { header: t('common.date'), noWrap: true, cell: (note) => formatDate(note.date) },
        { header: t('common.customer'), cell: (note) => customerText(note.customer) },
        {
          header: t('exchange.cn.bill'),
          noWrap: true,
          cell: ({ invoiceNo, exchangeInvoiceNo }) => (
            <TwoLines main={invoiceNo ?? t('exchange.cn.noBill')} sub={exchangeInvoiceNo && `→ ${exchangeInvoiceNo}`} />
          ),
        },
        {
          header: t('exchange.cn.kindCol'),
          cell: (note) => joinParts(t(`exchange.kind.${note.kind}`), t(`exchange.reason.${note.reason}`)),
        },
        { header: t('common.pairs'), count: (note) => note.pairs },
        { header: t('exchange.cn.credit'), bold: true, money: (note) => note.total },
        { header: t('exchange.cn.where'), cell: (note) => <CreditNoteStatusChip note={note} /> },
      ]}
      narrowRow={(note) => (
        <ListRow
          to={linkTo(note)}
          title={note.number}
          sub={
            <>
              <div>{joinParts(formatDate(note.date), t(`exchange.kind.${note.kind}`), pairsText(note.pairs))}</div>
              <div>{customerText(note.customer)}</div>
              <div>{note.invoiceNo ? t('exchange.bill', { number: note.invoiceNo }) : t('exchange.cn.noBill')}</div>
            </>
          }
          right={formatRupees(note.total)}
          chips={<CreditNoteStatusChip note={note} />}
        />
      )}
    />
  );
}
