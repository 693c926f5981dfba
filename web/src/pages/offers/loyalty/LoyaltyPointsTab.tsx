/*
 * Shows the shop's loyalty rules and, once a customer is picked, that customer's points, their
 * value and the ledger. The rules come from the shop's settings and load apart from the account.
 * Picking a customer mounts PointsAccount, which fetches the account and lets the owner open
 * AdjustPointsDialog. A saved adjustment refreshes everything under ['loyalty'], so the new
 * balance is read from the server and not computed here.
 */
import type { Customer } from '@mirvo/domain/api/customers.ts';
import type { LoyaltyEntry } from '@mirvo/domain/api/offers.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import Alert from '@mui/material/Alert';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Typography from '@mui/material/Typography';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { Link } from 'react-router';
import { useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { useCurrentShop } from '#platform/shop.ts';
import { billingErrorText } from '#topics/billing/billingError.ts';
import { CustomerPicker } from '#topics/customers/CustomerPicker.tsx';
import { ChoiceChips } from '#ui/ChoiceChips.tsx';
import { DataTable } from '#ui/DataTable.tsx';
import { FieldGrid } from '#ui/FieldGrid.tsx';
import { formatDate, joinParts } from '#ui/format.ts';
import { FormDialog } from '#ui/FormDialog.tsx';
import { IntegerField } from '#ui/IntegerField.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { LoadingBlock } from '#ui/LoadingBlock.tsx';
import { toOptions } from '#ui/options.ts';
import { exactRupees } from '#ui/rupees.ts';
import { SectionCard } from '#ui/SectionCard.tsx';
import { useShownFigures } from '#ui/shownFigures.ts';
import { StatCard } from '#ui/StatCard.tsx';
import { StatGrid } from '#ui/StatGrid.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import { useForm } from '#ui/useForm.ts';
import { adjustPoints, loyaltyAccountQuery } from '../api.ts';

export function LoyaltyPointsTab() {
  const t = useT();
  // Decides about the link to the settings only. Adjusting points is checked separately in
  // PointsAccount, which asks for the owner.
  const { can } = useCurrentStaffRights();
  // While this is null, no account is requested. Going from one customer to another keeps
  // PointsAccount mounted, and its query follows the new id.
  const [customer, setCustomer] = useState<Customer | null>(null);
  return (
    <>
      <SectionCard
        title={t('offers.loyalty.rules')}
        actions={
          can('settings', 'edit') && (
            <Button size="small" component={Link} to="/settings?tab=loyalty">
              {t('offers.loyalty.change')}
            </Button>
          )
        }
      >
        <PointsRules />
      </SectionCard>
      <SectionCard title={t('offers.loyalty.lookup')}>
        <CustomerPicker value={customer} onChange={setCustomer} />
      </SectionCard>
      {customer && <PointsAccount customer={customer} />}
    </>
  );
}

/**
 * Shows one of three things: a loading block, a notice that loyalty is switched off, or the rules
 * in four columns.
 */
function PointsRules() {
  const t = useT();
  // Undefined until the shop has loaded. It has to be tested before enabled is read, or a shop
  // still loading could not be told from one with loyalty switched off.
  const rules = useCurrentShop().data?.settings.loyalty;
  if (!rules) return <LoadingBlock />;
  if (!rules.enabled) return <Alert severity="info">{t('offers.loyalty.off')}</Alert>;
  // There are four lines in either case, one for each column: an expiryDays of 365 gives the
  // expiry text with 365, and 0 gives the no-expiry text in the same place. Each line is also its
  // own React key, so the texts must differ.
  const lines = [
    t('offers.loyalty.earn', { amount: exactRupees(rules.earnPaisePer100) }),
    t('offers.loyalty.worth', { amount: formatRupees(rules.redeemPaisePerPoint) }),
    t('offers.loyalty.min', { points: rules.minRedeemPoints }),
    rules.expiryDays > 0 ? t('offers.loyalty.expiry', { days: rules.expiryDays }) : t('offers.loyalty.noExpiry'),
  ];
  return (
    <FieldGrid columns={4}>
      {lines.map((line) => (
        <Typography key={line} variant="body2">
          {line}
        </Typography>
      ))}
    </FieldGrid>
  );
}

function PointsAccount({ customer }: { customer: Customer }) {
  const t = useT();
  // Hides the adjust button from staff who are not the owner, even if they may edit the settings.
  const { isOwner } = useCurrentStaffRights();
  const account = useQuery(loyaltyAccountQuery(customer.id));
  // The dialog is drawn inside Loaded, next to the ledger, so it appears only once there is an
  // account to adjust.
  const [adjusting, setAdjusting] = useState(false);
  // A negative number brings its own minus, while the plus has to be added: 50 shows as +50 and
  // -20 as -20. Zero gets no sign.
  const signedPoints = ({ points }: LoyaltyEntry) => (
    <Box component="span" sx={{ color: points < 0 ? 'error.main' : 'success.main' }}>
      {points > 0 ? `+${points}` : points}
    </Box>
  );

  return (
    <Loaded query={account} errorText={billingErrorText}>
      {({ balance, value, nextExpiryOn, entries }) => (
        <>
          <StatGrid>
            <StatCard label={t('offers.loyalty.balance')} value={balance} tone="accent" />
            <StatCard label={t('offers.loyalty.value')} value={exactRupees(value)} />
            <StatCard label={t('offers.loyalty.nextExpiry')} value={formatDate(nextExpiryOn)} />
          </StatGrid>
          <SectionCard
            flush
            title={t('offers.loyalty.ledger')}
            actions={
              isOwner && (
                <Button size="small" variant="outlined" onClick={() => setAdjusting(true)}>
                  {t('offers.loyalty.adjust')}
                </Button>
              )
            }
          >
            <DataTable
              bare
              label={t('offers.loyalty.ledger')}
              rows={entries}
              empty={t('offers.loyalty.noEntries')}
              columns={[
                { header: t('common.date'), cell: (entry) => formatDate(entry.date), noWrap: true, width: 120 },
                {
                  header: t('common.details'),
                  cell: (entry) => joinParts(t(`offers.entry.${entry.type}`), entry.refNo, entry.note),
                },
                { header: t('offers.loyalty.points'), cell: signedPoints, align: 'right', bold: true },
              ]}
            />
          </SectionCard>
          {adjusting && <AdjustPointsDialog customer={customer} onClose={() => setAdjusting(false)} />}
        </>
      )}
    </Loaded>
  );
}

/**
 * Takes the direction and the number of points as separate inputs and sends them as one signed
 * number with a reason. Both a number other than zero and a reason are needed before it can be
 * submitted.
 */
function AdjustPointsDialog({ customer, onClose }: { customer: Customer; onClose: () => void }) {
  const t = useT();
  // The points field is limited to 1 up to 1,000,000, so the sign comes from way alone.
  const form = useForm<{ way: 'add' | 'remove'; points: number | null; reason: string }>({
    way: 'add',
    points: null,
    reason: '',
  });
  // Removing 50 gives -1 * 50 = -50. An empty field gives 0, or -0 when removing, and the check
  // for submitting treats both as zero.
  const points = (form.values.way === 'add' ? 1 : -1) * (form.values.points ?? 0);
  // Trimmed before the check, so a reason made only of spaces does not count. The trimmed text is
  // also what gets sent.
  const note = form.values.reason.trim();
  // Picks the balance alone out of the account as the figure handed to the dialog as its source;
  // the ledger entries play no part in it.
  const source = useShownFigures(loyaltyAccountQuery(customer.id), ({ balance }) => balance);
  return (
    <FormDialog
      compact
      maxWidth="xs"
      title={t('offers.loyalty.adjustTitle', { name: customer.name })}
      canSubmit={points !== 0 && note !== ''}
      onSubmit={(id) => adjustPoints(customer.id, { id, points, note })}
      source={source}
      success={t('common.saved')}
      refresh={[['loyalty']]}
      errorText={billingErrorText}
      onClose={onClose}
    >
      <ChoiceChips
        options={toOptions(['add', 'remove'] as const, (way) => t(`offers.loyalty.${way}`))}
        {...form.field('way')}
      />
      <IntegerField autoFocus label={t('offers.loyalty.points')} min={1} max={1_000_000} {...form.field('points')} />
      <TextInput label={t('common.reason')} maxLength={200} {...form.field('reason')} />
    </FormDialog>
  );
}
