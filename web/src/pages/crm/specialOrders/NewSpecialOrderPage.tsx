/*
 * Takes a special order for a customer, either for a pair picked from the articles or for one
 * described in words. The address may name a customer, who is used until another is picked or the
 * choice is cleared. Total and balance are worked out on each render from the form, the article's
 * data and the shop's pricing settings. Saving turns the form into a request, creates the order
 * and replaces this page with the new order's page.
 */
import type { Customer } from '@mirvo/domain/api/customers.ts';
import type { NewSpecialOrderRequest } from '@mirvo/domain/api/specialOrders.ts';
import { istDatePlusDays, todayIst } from '@mirvo/domain/dates.ts';
import { pricingSettingsOf, totalOfPairs } from '@mirvo/domain/salePricing.ts';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import { useQuery } from '@tanstack/react-query';
import { useNavigate, useSearchParams } from 'react-router';
import { useT } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { useCurrentShop } from '#platform/shop.ts';
import { customerQuery } from '#topics/customers/api.ts';
import { CustomerPicker } from '#topics/customers/CustomerPicker.tsx';
import { articleRunQuery } from '#topics/footwear/api.ts';
import { cleanPaymentRows, openingPaymentRows, sumPayments, type PaymentRow } from '#topics/payments/paymentRows.ts';
import { PaymentRowsEditor } from '#topics/payments/PaymentRowsEditor.tsx';
import { SupplierSelect } from '#topics/suppliers/SupplierSelect.tsx';
import { ActionBar } from '#ui/ActionBar.tsx';
import { CapitalsInput } from '#ui/CapitalsInput.tsx';
import { DateField } from '#ui/DateField.tsx';
import { ErrorAlert } from '#ui/ErrorAlert.tsx';
import { FieldGrid } from '#ui/FieldGrid.tsx';
import { IntegerField } from '#ui/IntegerField.tsx';
import { MoneyText } from '#ui/MoneyText.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';
import { RupeeField } from '#ui/RupeeField.tsx';
import { useIsNarrowScreen } from '#ui/screen.ts';
import { SectionCard } from '#ui/SectionCard.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import { unlessBlank } from '#ui/typedText.ts';
import { useForm } from '#ui/useForm.ts';
import { usePosting } from '#ui/usePosting.ts';
import { WantedPairField, type WantedPair } from '../WantedPairField.tsx';
import { createOrder, ORDER_QUERIES } from './api.ts';
import { orderTerms, type OrderTermsForm } from './orderTerms.ts';

interface OrderForm extends OrderTermsForm, Record<'articleText' | 'colour' | 'size', string> {
  /** Missing until one is picked here, which leaves the one named in the address. */
  customer?: Customer | null;
  /**
   * Null while no article is picked, in which case the typed text, colour and size describe the
   * goods.
   */
  pair: WantedPair | null;
  advance: PaymentRow[];
}

/**
 * A function rather than a constant, so the expected date, seven days from today, and the opening
 * payment rows are worked out anew for each form.
 */
const blankOrder = (): OrderForm => ({
  pair: null,
  articleText: '',
  colour: '',
  size: '',
  qty: 1,
  price: null,
  advance: openingPaymentRows(),
  expectedDate: istDatePlusDays(7),
  supplierId: '',
  note: '',
});

/**
 * Builds the request from the form, with the id and the customer passed in by the caller.
 */
function orderBody(id: string, customerId: string, form: OrderForm): NewSpecialOrderRequest {
  const described = {
    articleText: form.articleText.trim(),
    colour: unlessBlank(form.colour),
    size: unlessBlank(form.size),
  };
  // A picked pair wins over words: if both are filled in, only the variant's id is sent and the
  // typed description is dropped. The advance is left out unless its rows add up to more than 0,
  // so untouched opening rows send no payment.
  return {
    id,
    customerId,
    ...orderTerms(form),
    ...(form.pair ? { variantId: form.pair.variantId } : described),
    advance: sumPayments(form.advance) > 0 ? cleanPaymentRows(form.advance) : undefined,
  };
}

export function NewSpecialOrderPage() {
  const t = useT();
  const navigate = useNavigate();
  const narrow = useIsNarrowScreen();
  const [address] = useSearchParams();
  // Null as long as there is no customer data, so the page works without a customer in the address
  // and while one is still loading.
  const preset = useQuery(customerQuery(address.get('customerId'))).data?.customer ?? null;
  const form = useForm(blankOrder);
  // The default applies to undefined only. Clearing the picker stores null, which therefore stays
  // empty instead of bringing back the customer from the address.
  const { customer = preset, pair, articleText, qty, price, advance } = form.values;
  // The customer's id comes as an argument because it may stem from the address and then is not in
  // the form values. The second argument is supplied by usePosting and becomes the order's id.
  const save = usePosting((customerId: string, id) => createOrder(orderBody(id, customerId, form.values)), {
    inline: true,
    endsForm: true,
    refresh: ORDER_QUERIES,
    // Replacing the history entry keeps the back button from returning to the form of an order
    // that already exists.
    onSuccess: ({ order }) => navigate(path`/special-orders/${order.id}`, { replace: true, state: { created: true } }),
  });
  // An order in words has no article, and a picked one may still be loading. Until there is one,
  // the total is worked out as for goods of the tax kind FOOTWEAR.
  const goods = useQuery(articleRunQuery(pair?.articleId)).data?.article ?? { taxKind: 'FOOTWEAR' };
  const shop = useCurrentShop().data;
  // An emptied quantity or price counts as 0 here, so the total can be shown at any stage of
  // filling in the form.
  const total = totalOfPairs({ qty: qty ?? 0, price: price ?? 0 }, goods, pricingSettingsOf(shop), todayIst());
  // A customer, a quantity above 0 and either a pair or some text are needed. The price is not: an
  // order can be saved before one is agreed.
  const isComplete = Boolean(customer && (pair || articleText.trim()) && qty);

  // Editing a payment row replaces the whole advance list in the form, and both the balance shown
  // below and the request are worked out from that list.
  const termsCards = (
    <>
      <SectionCard title={t('crm.orders.advance')}>
        <PaymentRowsEditor rows={advance} onChange={(rows) => form.set({ advance: rows })} />
      </SectionCard>
      <SectionCard>
        <Stack spacing={2}>
          <DateField
            look="around"
            label={t('crm.orders.expected')}
            clearable
            min={todayIst()}
            {...form.field('expectedDate')}
          />
          <SupplierSelect label={t('crm.orders.supplier')} {...form.field('supplierId')} />
          <TextInput label={`${t('common.notes')} (${t('common.optional')})`} maxLength={200} {...form.field('note')} />
        </Stack>
      </SectionCard>
    </>
  );

  // On a wide screen the cursor starts in the customer picker, or in the article field when the
  // address already names a customer. Using the variant as key remounts the quantity field for
  // each new pair, which makes its autofocus act again. The balance stops at 0, so an advance of
  // 1500 on a total of 1200 shows 0 rather than -300.
  return (
    <>
      <PageHeader title={t('crm.orders.new')} back="/special-orders" />
      <Box sx={{ display: 'grid', gridTemplateColumns: { xs: 'minmax(0, 1fr)', md: '1fr 1fr' }, columnGap: 2 }}>
        <div>
          <SectionCard title={t('common.customer')}>
            <CustomerPicker
              required
              autoFocus={!narrow && !address.has('customerId')}
              value={customer}
              onChange={(picked) => form.set({ customer: picked })}
            />
          </SectionCard>
          <SectionCard title={t('crm.orders.what')}>
            <Stack spacing={2}>
              <WantedPairField
                autoFocus={!narrow && address.has('customerId')}
                label={t('crm.orders.pickArticle')}
                inWords={articleText.trim() !== ''}
                value={pair}
                onChange={(chosen) => {
                  // The price that a pair brought along goes with it.
                  const typed = pair && price === pair.mrp ? null : price;
                  // Going from a pair at 900 to one at 1200 moves an unchanged price of 900 to
                  // 1200, while a price of 850 typed by hand stays. Clearing the pair empties a
                  // price that equals its MRP and keeps any other.
                  form.set({ pair: chosen, price: typed ?? chosen?.mrp ?? null });
                }}
              >
                <TextInput
                  label={t('crm.orders.orText')}
                  placeholder={t('crm.orders.textPh')}
                  floatLabel
                  maxLength={120}
                  {...form.field('articleText')}
                />
                <FieldGrid minWidth={120}>
                  <TextInput label={t('common.colour')} maxLength={40} {...form.field('colour')} />
                  <CapitalsInput label={t('common.size')} maxLength={10} {...form.field('size')} />
                </FieldGrid>
              </WantedPairField>
              <FieldGrid minWidth={120}>
                <IntegerField
                  key={pair?.variantId}
                  autoFocus={!narrow && pair !== null}
                  label={t('common.pairs')}
                  min={1}
                  max={999}
                  {...form.field('qty')}
                />
                <RupeeField label={t('crm.orders.price')} {...form.field('price')} />
              </FieldGrid>
            </Stack>
          </SectionCard>
        </div>
        <div>{termsCards}</div>
      </Box>
      <ErrorAlert error={save.error} />
      <ActionBar
        summary={
          <>
            <Typography>
              {t('common.total')}: <MoneyText bold value={total} />
            </Typography>
            <Typography>
              {t('crm.orders.balance')}: <MoneyText bold value={Math.max(0, total - sumPayments(advance))} />
            </Typography>
          </>
        }
      >
        <Button
          variant="contained"
          size="large"
          disabled={!isComplete}
          loading={save.busy}
          onClick={() => customer && void save.run(customer.id)}
        >
          {t('crm.orders.save')}
        </Button>
      </ActionBar>
    </>
  );
}
