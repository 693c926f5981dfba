/*
 * Shows one saved return to a supplier and prints it as a debit note. The exported page reads the
 * id from the route and waits for the query. The detail component then takes the header, the
 * article groups and the side facts from that one loaded view. Printing starts from the same view,
 * reshaped on click into the slip's own document type. The cost right decides whether the totals
 * card appears and whether the printed note carries its total.
 */
import type { DebitNoteDetailView } from '@mirvo/domain/api/debitNotes.ts';
import { roundHalfAway, sumOf } from '@mirvo/domain/gst.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import PrintOutlinedIcon from '@mui/icons-material/PrintOutlined';
import Button from '@mui/material/Button';
import { useQuery } from '@tanstack/react-query';
import { useT } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { useRouteId } from '#platform/routes.ts';
import { pairsText } from '#topics/footwear/labels.ts';
import type { DebitNotePrintDocument } from '#topics/print/slip/purchasePapers.ts';
import { useSlipPrint } from '#topics/print/useSlipPrint.ts';
import { DefinitionList } from '#ui/DefinitionList.tsx';
import { DetailColumns } from '#ui/DetailColumns.tsx';
import { formatDate, joinParts } from '#ui/format.ts';
import { Loaded } from '#ui/Loaded.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { rowUnlessZero, taxRows, totalRow } from '../documents/amountRows.tsx';
import { ArticleGroupsCard, GroupValue, SizeRowsTable } from '../documents/ArticleGroups.tsx';
import { Caption } from '../documents/Caption.tsx';
import { linkRow, supplierRow } from '../documents/links.tsx';
import { printDebitNote } from '../documents/printPapers.ts';
import { useCanSeeCost } from '../purchasing.ts';
import { debitNoteQuery } from './api.ts';

/**
 * The error header is a fixed title with a link to the purchase list, because the real header
 * needs the note's number and bill, which exist only after a successful load.
 */
export function PurchaseReturnDetailPage() {
  const t = useT();
  const view = useQuery(debitNoteQuery(useRouteId()));
  return (
    <Loaded query={view} errorHeader={<PageHeader title={t('purchases.returns.one')} back="/purchases" />}>
      {(loaded) => <DebitNoteDetail view={loaded} />}
    </Loaded>
  );
}

/**
 * Copies the note's own fields first and overrides the total last. That order matters: without the
 * cost right the null must win over whatever total the note brought along.
 */
function printedNote(view: DebitNoteDetailView, seeCost: boolean): DebitNotePrintDocument {
  // The rate is the group's average per pair, rounded: a taxable value of 100000 over 3 pairs
  // gives 33333, so rate times pairs can differ slightly from the amount. It is null when the
  // value is missing or the group has no pairs, which also keeps the division from running on
  // zero.
  const groups = view.groups.map((group) => ({
    ...group,
    amount: group.taxable,
    rate: group.taxable != null && group.pairs > 0 ? roundHalfAway(group.taxable / group.pairs) : null,
  }));
  // Spreading false adds no key, so with the cost right the note's total passes through unchanged.
  return { ...view.return, supplier: view.supplier, groups, ...(!seeCost && { total: null }) };
}

function DebitNoteDetail({ view }: { view: DebitNoteDetailView }) {
  const t = useT();
  const runSlipPrint = useSlipPrint();
  const seeCost = useCanSeeCost();
  const note = view.return;
  // The document is built at the click from the view of the current render; the shop and the
  // language arrive from the print hook.
  const print = () => runSlipPrint((shop, { lang }) => printDebitNote(printedNote(view, seeCost), shop, lang));
  return (
    <>
      <PageHeader
        back={note.purchaseId ? path`/purchases/${note.purchaseId}` : '/purchases'}
        title={note.number}
        subtitle={joinParts(t('purchases.returns.one'), note.supplierName, formatDate(note.date))}
        actions={
          <Button variant="contained" startIcon={<PrintOutlinedIcon />} onClick={print}>
            {t('purchases.returns.print')}
          </Button>
        }
      />
      <DetailColumns aside={<NoteFacts view={view} />}>
        <ArticleGroupsCard
          title={t('purchases.returns.sent')}
          summary={pairsText(note.pairs)}
          groups={view.groups}
          value={(group) => <GroupValue value={group.taxable} />}
        >
          {({ sizes, qty }) => <SizeRowsTable sizes={sizes} rows={[{ label: t('common.pairs'), qty }]} />}
        </ArticleGroupsCard>
      </DetailColumns>
    </>
  );
}

/**
 * Lists where the pairs came from and, only with the cost right and a total present, the money.
 * The reversal caption needs a GST figure above zero as well.
 */
function NoteFacts({ view: { return: note, lines, gstReversal } }: { view: DebitNoteDetailView }) {
  const t = useT();
  const seeCost = useCanSeeCost();
  // Lines in any other bucket count as zero, so this is the number of damaged pairs in the whole
  // note.
  const damaged = sumOf(lines, (line) => (line.bucket === 'DAMAGED' ? line.qty : 0));
  // Of 10 pairs, 4 damaged give the mixed text with a count of 4, 10 damaged give the DAMAGED
  // label, and none give GOOD.
  const takenFrom =
    damaged > 0 && damaged < note.pairs
      ? t('purchases.returns.mixed', { count: damaged })
      : t(`purchases.returns.bucket.${damaged > 0 ? 'DAMAGED' : 'GOOD'}`);
  const against = t('purchases.returns.against');
  return (
    <>
      <SectionCard>
        <DefinitionList
          rows={[
            supplierRow(note),
            note.purchaseId
              ? linkRow(against, note.purchaseNumber, path`/purchases/${note.purchaseId}`)
              : [against, t('purchases.returns.noBill')],
            [t('purchases.returns.from'), takenFrom],
            note.reason && [t('common.reason'), note.reason],
            note.staffName && [t('purchases.detail.by'), note.staffName],
          ]}
        />
      </SectionCard>
      {seeCost && note.total != null && (
        <SectionCard title={t('purchases.form.totals')}>
          <DefinitionList
            figures
            rows={[
              ...taxRows(note),
              rowUnlessZero(t('purchases.form.roundOff'), note.roundOff),
              totalRow(t('purchases.returns.total'), note.total),
            ]}
          />
          {gstReversal && gstReversal.gst > 0 && (
            <Caption>{t('purchases.returns.reversal', { amount: formatRupees(gstReversal.gst) })}</Caption>
          )}
        </SectionCard>
      )}
    </>
  );
}
