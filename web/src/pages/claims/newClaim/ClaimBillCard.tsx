/*
 * Finds a bill by typed text or scanned code and lets the user choose the claimed pair on it.
 * Searches and the loading of a listed bill go through one mutation, whose result is stored as the
 * finding in the claim form. Depending on that finding the card shows a warning, a list of
 * candidate bills or the pairs of one bill. Choosing a pair starts no look-up; it only rewrites
 * the lineId in the finding, from which the claim request is later built.
 */
import type { ClaimInvoice } from '@mirvo/domain/api/claims.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import Alert from '@mui/material/Alert';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Card from '@mui/material/Card';
import CardActionArea from '@mui/material/CardActionArea';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import { useMutation } from '@tanstack/react-query';
import { type FormEvent, useRef } from 'react';
import { stopTypist, useTypeAhead } from '#hands/typeAhead.ts';
import { useT } from '#platform/messages.ts';
import { showToast } from '#platform/toast.ts';
import { WarrantyChip } from '#topics/claims/ClaimChips.tsx';
import { CameraScanButton } from '#topics/footwear/CameraScanButton.tsx';
import { describePair } from '#topics/footwear/describePair.ts';
import { formatDate, joinParts } from '#ui/format.ts';
import { Hint } from '#ui/Hint.tsx';
import { ListCard } from '#ui/ListCard.tsx';
import { ListRow } from '#ui/ListRow.tsx';
import { useIsNarrowScreen } from '#ui/screen.ts';
import { SectionCard } from '#ui/SectionCard.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import { ToneChip } from '#ui/ToneChip.tsx';
import type { Form } from '#ui/useForm.ts';
import { claimErrorText } from '../claimError.ts';
import type { ClaimDraft } from './claimDraft.ts';
import { findClaimBill, loadBill, type BillFinding } from './findClaimBill.ts';

/**
 * The search text and the finding live in the parent's form, so they outlast a switch to the other
 * mode, which unmounts this card. A look-up still running at that moment is lost, because
 * callbacks given to mutate do not run after unmounting.
 */
export function ClaimBillCard({ form }: { form: Form<ClaimDraft> }) {
  const t = useT();
  const narrow = useIsNarrowScreen();
  const { search, finding } = form.values;
  const field = useRef<HTMLInputElement>(null);
  // Only the latest look-up reports its end, so a slow earlier one cannot replace its bill.
  const { mutate, isPending } = useMutation({ mutationFn: (lookUp: () => Promise<BillFinding>) => lookUp() });
  useTypeAhead(isPending && 'answer');
  // Takes a function to call, so that a search and the loading of a known bill share one busy
  // state and one rule that the latest wins.
  const run = (lookUp: () => Promise<BillFinding>) =>
    mutate(lookUp, {
      onSuccess: (found) => form.set({ finding: found }),
      // The finding stays as it was. After a failed search that is null, because find cleared it;
      // after a failed choice from the list it is still the list, so another bill can be tried.
      onError: (error) => {
        showToast(claimErrorText(error), 'error');
        stopTypist();
      },
    });

  // The old finding is cleared before the look-up starts, so a pair of the previous bill can be
  // neither chosen nor sent while the new one is awaited. The form keeps the text as entered and
  // only the look-up gets it trimmed: " 123 " stays in the field and "123" is looked up. A scanned
  // code is shown in the field too.
  function find(typed: string, scanned: boolean) {
    // Blank input leaves the present finding alone.
    if (!typed.trim()) return;
    form.set({ search: typed, finding: null });
    run(() => findClaimBill(typed.trim(), scanned));
  }
  const scan = (code: string) => find(code, true);

  function submit(event: FormEvent) {
    // Without this the browser would submit the form itself and reload the page, losing the draft.
    event.preventDefault();
    // What is typed next replaces a number that was not found.
    field.current?.select();
    find(search, false);
  }

  return (
    <SectionCard>
      <Stack spacing={2}>
        <Box component="form" onSubmit={submit} sx={{ display: 'flex', gap: 1 }}>
          <TextInput
            autoFocus={!narrow}
            inputRef={field}
            code="find"
            fullWidth
            label={t('claims.findLabel')}
            placeholder={t('claims.findPh')}
            end={<CameraScanButton label={t('claims.scanPair')} onCode={scan} />}
            {...form.field('search')}
          />
          <Button type="submit" variant="contained" disabled={!search.trim()} loading={isPending} sx={{ flex: 'none' }}>
            {t('claims.find')}
          </Button>
        </Box>
        {finding?.found === 'nothing' && (
          <Alert
            severity="warning"
            action={
              <Button color="inherit" size="small" onClick={() => form.set({ mode: 'noBill' })}>
                {t('claims.noBill')}
              </Button>
            }
          >
            {t('claims.billNotFound')}
          </Alert>
        )}
        {finding?.found === 'several' && (
          <ListCard>
            {finding.candidates.map(({ invoice, lineId }) => (
              <ListRow
                key={invoice.id}
                title={invoice.number}
                sub={joinParts(formatDate(invoice.date), invoice.customer?.name)}
                right={formatRupees(invoice.total, 0)}
                onClick={() => run(() => loadBill(invoice.id, lineId))}
              />
            ))}
          </ListCard>
        )}
        {finding?.found === 'bill' && (
          <BillPairs {...finding} onChoose={(lineId) => form.set({ finding: { ...finding, lineId } })} />
        )}
      </Stack>
    </SectionCard>
  );
}

/**
 * Keeps no choice of its own: a click goes to onChoose, which writes to the form, and the choice
 * comes back as lineId. A line with a returnable of 0 is shown but disabled. loadBill does not
 * preselect such a line either, so it cannot become the claimed pair in one way or the other.
 */
function BillPairs({
  bill,
  lineId,
  onChoose,
}: {
  bill: ClaimInvoice;
  /**
   * Undefined until a line is chosen; no card is marked then, and claimRequestOf gives null.
   */
  lineId?: string;
  onChoose: (id: string) => void;
}) {
  const t = useT();
  return (
    <Stack spacing={1}>
      <div>
        <Typography sx={{ fontWeight: 700 }}>{t('claims.billNo', { number: bill.number })}</Typography>
        <Hint>{joinParts(formatDate(bill.date), bill.customerName, bill.customerPhone)}</Hint>
      </div>
      <Typography variant="body2">{t('claims.pickPair')}</Typography>
      {bill.lines.map(({ invoiceLineId, name, price, returnable, warranty, ...pair }) => (
        <Card
          key={invoiceLineId}
          sx={{ border: 2, borderColor: invoiceLineId === lineId ? 'primary.main' : 'divider' }}
        >
          <CardActionArea
            aria-pressed={invoiceLineId === lineId}
            disabled={returnable === 0}
            onClick={() => onChoose(invoiceLineId)}
          >
            <div>
              <ListRow
                title={describePair({ ...pair, articleName: name })}
                right={formatRupees(price, 0)}
                chips={
                  returnable === 0 ? (
                    <ToneChip label={t('exchange.ret.allBack')} />
                  ) : (
                    <WarrantyChip warranty={warranty} />
                  )
                }
              />
            </div>
          </CardActionArea>
        </Card>
      ))}
    </Stack>
  );
}
