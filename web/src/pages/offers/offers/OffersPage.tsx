/*
 * Lists offers and coupons on two tabs and opens the dialog for adding or editing either. The page
 * itself loads the offers, because both tabs need them: the coupon cards look up offer names
 * there, and the coupon dialog lets the user choose among them. Coupons are loaded only by the
 * coupon tab. Pressing a card or the add button fills the editing state, which decides what dialog
 * is open, and closing sets it back to null.
 */
import type { Coupon, Offer } from '@mirvo/domain/api/offers.ts';
import { formatPercent } from '@mirvo/domain/money.ts';
import { OFFER_STATES, type OfferState } from '@mirvo/domain/offerTerms.ts';
import Alert from '@mui/material/Alert';
import Typography from '@mui/material/Typography';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useLookupMasters } from '#platform/masters.ts';
import { useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { useInvalidateOnSocketEvents } from '#platform/socket.ts';
import { billingErrorText } from '#topics/billing/billingError.ts';
import { BillingStatusChip } from '#topics/billing/BillingStatusChip.tsx';
import { AddButton } from '#ui/AddButton.tsx';
import { CardGrid, RecordCard } from '#ui/CardGrid.tsx';
import { EmptyState } from '#ui/EmptyState.tsx';
import { FilterChips } from '#ui/FilterChips.tsx';
import { formatDate, joinParts } from '#ui/format.ts';
import { Hint } from '#ui/Hint.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';
import { exactRupees } from '#ui/rupees.ts';
import { TabBar } from '#ui/TabBar.tsx';
import { couponListQuery, offerListQuery } from '../api.ts';
import { CouponDialog } from './CouponDialog.tsx';
import { OfferDialog } from './OfferDialog.tsx';
import { offerScopeText, offerSummaryText, offerTermsText } from './offerTexts.ts';

/**
 * The tab says which dialog to open. A record that is left out means a new one is being created.
 */
type Editing = { tab: 'offers'; offer?: Offer } | { tab: 'coupons'; coupon?: Coupon };

export function OffersPage() {
  const t = useT();
  const { can } = useCurrentStaffRights();
  const [tab, setTab] = useState<Editing['tab']>('offers');
  // Null means no dialog is open. The dialogs look at the tab stored in here, not at the tab on
  // screen.
  const [editing, setEditing] = useState<Editing | null>(null);
  const list = useQuery(offerListQuery);
  // While the offers load, or if that fails, this is an empty list. The running count is then 0,
  // and the coupon dialog has its offer choice disabled.
  const offers = list.data ?? [];
  // Refreshes queries under the 'offers' key when the server reports a change, so edits made
  // elsewhere reach an open page.
  useInvalidateOnSocketEvents({ 'offers.changed': [['offers']] });
  const close = () => setEditing(null);

  // The add button passes only the current tab, so the same button starts a new offer or a new
  // coupon. The dialogs are mounted only while editing is set, so each opening starts with a fresh
  // form.
  return (
    <>
      <PageHeader
        title={t('offers.title')}
        subtitle={t('offers.runningNow', { count: offers.filter(({ state }) => state === 'RUNNING').length })}
        actions={
          can('offers', 'create') && (
            <AddButton
              label={t(tab === 'offers' ? 'offers.add' : 'offers.coupon.add')}
              variant="contained"
              onClick={() => setEditing({ tab })}
            />
          )
        }
      />
      <TabBar
        value={tab}
        onChange={setTab}
        options={[
          { value: 'offers', label: t('offers.tabOffers') },
          { value: 'coupons', label: t('offers.tabCoupons') },
        ]}
      />
      {tab === 'offers' ? (
        <Loaded query={list} errorText={billingErrorText}>
          {() => <OfferCards offers={offers} onOpen={(offer) => setEditing({ tab, offer })} />}
        </Loaded>
      ) : (
        <CouponCards offers={offers} onOpen={(coupon) => setEditing({ tab, coupon })} />
      )}
      {editing?.tab === 'offers' && <OfferDialog offer={editing.offer} onClose={close} />}
      {editing?.tab === 'coupons' && <CouponDialog coupon={editing.coupon} offers={offers} onClose={close} />}
    </>
  );
}

/**
 * Shows the offers as cards with a chip filter by state. The filter is local to this component, so
 * it returns to all offers when the user leaves the tab and comes back.
 */
function OfferCards({ offers, onOpen }: { offers: Offer[]; onOpen: (offer: Offer) => void }) {
  const t = useT();
  const { can } = useCurrentStaffRights();
  const masters = useLookupMasters();
  const [state, setState] = useState<OfferState | ''>('');
  // An offer that carries no state counts as OFF, both for the filter and on its own chip.
  const stateOf = ({ state: given }: Offer) => given ?? 'OFF';
  // The empty string stands for no filter and lets each offer through. The same function yields
  // the visible cards and the chip counts, so the two cannot disagree.
  const inState = (wanted: OfferState | '') => offers.filter((offer) => !wanted || stateOf(offer) === wanted);
  // Counts are taken over the full list, not the filtered one. With 5 offers of which 2 are
  // RUNNING, that chip says 2 whichever filter is active.
  const states = OFFER_STATES.map((value) => ({
    value,
    label: t(`billing.status.${value}`),
    count: inState(value).length,
  }));

  // The note about asking the owner depends on the full list being empty, so a filter without
  // matches does not bring it up. Users who may create offers do not see it.
  return (
    <>
      <FilterChips<OfferState | ''>
        value={state}
        onChange={setState}
        options={[{ value: '', label: t('common.all'), count: offers.length }, ...states]}
      />
      <CardGrid empty={<EmptyState title={t('offers.none')} sub={t('offers.noneHelp')} />}>
        {inState(state).map((offer) => (
          <RecordCard
            key={offer.id}
            title={offer.name}
            chip={<BillingStatusChip status={stateOf(offer)} />}
            caption={offerTermsText(t, offer)}
            onClick={() => onOpen(offer)}
          >
            <Typography color="primary" sx={{ fontWeight: 600 }}>
              {offerSummaryText(t, offer)}
            </Typography>
            <Hint>{t('offers.on', { what: offerScopeText(t, offer.scope, masters) })}</Hint>
          </RecordCard>
        ))}
      </CardGrid>
      {offers.length === 0 && !can('offers', 'create') && <Alert severity="info">{t('offers.askOwner')}</Alert>}
    </>
  );
}

/**
 * Runs its own query, so coupons are fetched once this tab is shown. The offers come from the page
 * and serve only to name the offer a coupon unlocks.
 */
function CouponCards({ offers, onOpen }: { offers: Offer[]; onOpen: (coupon: Coupon) => void }) {
  const t = useT();
  const list = useQuery(couponListQuery);

  // Says what the coupon gives, testing in the same order as couponDraft: an offer first, then a
  // non-zero amount, then the percentage. The card and the dialog therefore agree on the kind of
  // coupon.
  function gives({ offerId, amount, valueBp }: Coupon): string {
    // If the offer is not in the list, for example while the offers still load, the name is
    // undefined and the text is built without it.
    if (offerId) return t('offers.coupon.unlocks', { name: offers.find(({ id }) => id === offerId)?.name });
    return amount
      ? t('offers.coupon.amtOff', { value: exactRupees(amount) })
      : t('offers.coupon.pctOff', { value: formatPercent(valueBp) });
  }
  // A limit that is null or 0 chooses the text without a maximum. A coupon used 3 times with a
  // limit of 10 takes 'usedOf' with both figures. The end date is added only when there is one.
  const usage = ({ usedCount: used, usageLimit: limit, validTo }: Coupon) =>
    joinParts(
      t(limit ? 'offers.coupon.usedOf' : 'offers.coupon.used', { used, limit }),
      validTo && t('offers.coupon.till', { date: formatDate(validTo) }),
    );

  // A coupon card's chip has just two states, taken from the active flag. The dates and the usage
  // limit do not change it.
  return (
    <Loaded query={list} errorText={billingErrorText}>
      {(coupons) => (
        <CardGrid empty={<EmptyState title={t('offers.coupon.none')} sub={t('offers.coupon.noneHelp')} />}>
          {coupons.map((coupon) => (
            <RecordCard
              key={coupon.id}
              title={coupon.code}
              chip={<BillingStatusChip status={coupon.active ? 'ACTIVE' : 'OFF'} />}
              caption={usage(coupon)}
              onClick={() => onOpen(coupon)}
            >
              <Typography color="primary" sx={{ fontWeight: 600 }}>
                {gives(coupon)}
              </Typography>
            </RecordCard>
          ))}
        </CardGrid>
      )}
    </Loaded>
  );
}
