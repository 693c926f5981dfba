/*
 * Lists the wholesale cartons under a status and search filter, and lets the user make cartons,
 * print their labels and break them open. The page owns the filter, the query and one print
 * action, which it hands down to both the table and the dialog shown after cartons are made.
 * Cartons just made come back from the make dialog into page state, so their labels can be printed
 * straight from that answer. Breaking a carton is kept inside the table, which holds the carton
 * awaiting confirmation.
 */
import type { WholesaleCarton } from '@mirvo/domain/api/wholesale/cartons.ts';
import { CARTON_STATUSES } from '@mirvo/domain/wholesale.ts';
import PrintOutlinedIcon from '@mui/icons-material/PrintOutlined';
import Button from '@mui/material/Button';
import Typography from '@mui/material/Typography';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { useCurrentShop } from '#platform/shop.ts';
import { useAddressFilter } from '#ui/address.ts';
import { AppDialog } from '#ui/AppDialog.tsx';
import { EmptyState } from '#ui/EmptyState.tsx';
import { FilterBar } from '#ui/FilterBar.tsx';
import { FilterChips } from '#ui/FilterChips.tsx';
import { formatDateOrBlank } from '#ui/format.ts';
import { toOptions } from '#ui/options.ts';
import { PageHeader } from '#ui/PageHeader.tsx';
import { SearchBox } from '#ui/SearchBox.tsx';
import { usePosting } from '#ui/usePosting.ts';
import { wholesaleApi, wholesaleQueries } from '../api.ts';
import { SetMakeUp } from '../entry/SetRows.tsx';
import { useWholesaleRights } from '../frame/rights.ts';
import { WholesaleLoaded } from '../frame/WholesaleErrorBox.tsx';
import { WholesaleFrame } from '../frame/WholesaleFrame.tsx';
import { articleColumn, countColumn, numberColumn } from '../kit/columns.tsx';
import { CreateButton } from '../kit/CreateButton.tsx';
import { DangerDialog } from '../kit/dialogs.tsx';
import { WholesaleTable } from '../kit/WholesaleTable.tsx';
import { printCartonLabels } from '../print/dispatchers.ts';
import { CartonMakeDialog } from './CartonMakeDialog.tsx';

/**
 * Shared by the table and the dialog for new cartons. `onPrint` takes a list even for one label,
 * so a single row passes a list of one.
 */
interface CartonsProps {
  cartons: WholesaleCarton[];
  onPrint: (cartons: WholesaleCarton[]) => unknown;
}

export function WholesaleCartonsPage() {
  const t = useT();
  const shop = useCurrentShop().data;
  // The page opens on cartons in stock. Each control passes just its own field to `setFilter`, the
  // chips the status and the search box the text.
  const [filter, setFilter] = useAddressFilter({ status: 'IN_STOCK', q: '' }, { status: CARTON_STATUSES });
  const cartons = useQuery(wholesaleQueries.cartons(filter));
  const [making, setMaking] = useState(false);
  // Null keeps the dialog closed. The cartons are kept whole because the dialog lists their
  // barcodes and passes them on for printing.
  const [made, setMade] = useState<WholesaleCarton[] | null>(null);
  // While the shop's details haven't loaded, `shop &&` ends the action before the print call, so
  // nothing is printed.
  const print = usePosting((labelled: WholesaleCarton[]) => shop && printCartonLabels(labelled, shop)).run;
  // The cartons that the print-all button covers. Placeholder data can be the rows of the previous
  // filter, so it is left out; otherwise the button could count and print cartons that don't match
  // the chosen status. Any other status gives an empty list too. The button needs at least two
  // cartons, since a single one has a label button in its row.
  const inStock = filter.status === 'IN_STOCK' && !cartons.isPlaceholderData ? (cartons.data ?? []) : [];
  const statuses = toOptions(CARTON_STATUSES, (status) => t(`wholesale.status.carton.${status}`));

  return (
    <WholesaleFrame>
      <PageHeader
        title={t('wholesale.carton.title')}
        subtitle={t('wholesale.carton.sub')}
        actions={<CreateButton label={t('wholesale.carton.new')} onClick={() => setMaking(true)} />}
      />
      <FilterBar>
        <FilterChips<string>
          dense
          options={[...statuses, { value: '', label: t('common.all') }]}
          value={filter.status}
          onChange={(status) => setFilter({ status })}
        />
        <SearchBox
          label={t('common.search')}
          placeholder={t('wholesale.carton.searchHint')}
          value={filter.q}
          onChange={(q) => setFilter({ q })}
        />
        {inStock.length > 1 && (
          <Button variant="outlined" startIcon={<PrintOutlinedIcon />} onClick={() => void print(inStock)}>
            {t('wholesale.carton.printAll', { count: inStock.length })}
          </Button>
        )}
      </FilterBar>
      <WholesaleLoaded query={cartons}>{(rows) => <CartonsTable cartons={rows} onPrint={print} />}</WholesaleLoaded>
      {making && <CartonMakeDialog onMade={setMade} onClose={() => setMaking(false)} />}
      {made && <CartonsMadeDialog cartons={made} onPrint={print} onClose={() => setMade(null)} />}
    </WholesaleFrame>
  );
}

/**
 * Draws the rows and owns the confirmation for breaking a carton. The bill column shows the
 * invoice number and falls back to the closing date for a carton that has none.
 */
function CartonsTable({ cartons, onPrint }: CartonsProps) {
  const t = useT();
  const { edit } = useWholesaleRights();
  // Holds the carton itself rather than a flag, since the dialog needs its barcode and pairs for
  // the text and its id for the call.
  const [opening, setOpening] = useState<WholesaleCarton | null>(null);

  // A carton that isn't in stock gets false here, so its action cell stays empty. Printing a label
  // has no rights check in this function, while breaking needs the edit right.
  const actions = (carton: WholesaleCarton) =>
    carton.status === 'IN_STOCK' && (
      <>
        <Button size="small" startIcon={<PrintOutlinedIcon />} onClick={() => onPrint([carton])}>
          {t('wholesale.carton.label')}
        </Button>
        {edit && (
          <Button size="small" color="error" onClick={() => setOpening(carton)}>
            {t('wholesale.carton.break')}
          </Button>
        )}
      </>
    );

  return (
    <>
      <WholesaleTable<WholesaleCarton>
        rows={cartons}
        empty={<EmptyState title={t('wholesale.carton.none')} sub={t('wholesale.carton.sub')} />}
        columns={[
          numberColumn(t('wholesale.carton.barcode'), (carton) => carton.barcode, 'carton', 'IN_STOCK'),
          countColumn(t('common.pairs'), (carton) => carton.pairs, { bold: true }),
          articleColumn(),
          {
            label: t('wholesale.entry.setRatio'),
            // The same make-up as the drawn cell, in plain text. Sizes 6, 7, 8 with 1, 2, 1 pairs
            // read "6·7·8 / 1·2·1", so the two lists must stay in the same order.
            text: ({ ratio }) => `${ratio.sizes.join('·')} / ${ratio.pairs.join('·')}`,
            node: ({ ratio }) => <SetMakeUp {...ratio} />,
          },
          countColumn(t('wholesale.entry.sets'), (carton) => carton.sets),
          { label: t('wholesale.bill.no'), text: (carton) => carton.invoiceNo ?? formatDateOrBlank(carton.closedOn) },
          { label: '', action: true, text: () => '', node: actions },
        ]}
      />
      {opening && (
        <DangerDialog
          title={t('wholesale.carton.breakTitle', { code: opening.barcode })}
          body={t('wholesale.carton.breakBody', { count: opening.pairs })}
          confirmLabel={t('wholesale.carton.break')}
          onConfirm={() => wholesaleApi.cartonBreak(opening.id)}
          success={t('wholesale.carton.broken')}
          onClose={() => setOpening(null)}
        />
      )}
    </>
  );
}

/**
 * Shown once cartons have been made. Closing it without printing loses nothing: cartons in stock
 * keep a label button in the table.
 */
function CartonsMadeDialog({ cartons, onPrint, onClose }: CartonsProps & { onClose: () => void }) {
  const t = useT();

  // Starts printing and closes at once without waiting for the result, so the dialog doesn't stay
  // open if printing fails.
  function printAndClose() {
    onPrint(cartons);
    onClose();
  }

  return (
    <AppDialog
      compact
      maxWidth="xs"
      title={t('wholesale.carton.madeTitle', { count: cartons.length })}
      onClose={onClose}
      actions={
        <>
          <Button onClick={onClose}>{t('common.close')}</Button>
          <Button variant="contained" startIcon={<PrintOutlinedIcon />} onClick={printAndClose}>
            {t('wholesale.carton.printLabels')}
          </Button>
        </>
      }
    >
      <Typography>{cartons.map((carton) => carton.barcode).join(', ')}</Typography>
    </AppDialog>
  );
}
