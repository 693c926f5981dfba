interface OrderForm extends OrderTermsForm, Record<'articleText' | 'colour' | 'size', string> {
  /** Missing until one is picked here, which leaves the one named in the address. */
  customer?: Customer | null;
  pair: WantedPair | null;
  advance: PaymentRow[];
}

const blankOrder = (): OrderForm => ({
  pair: null, articleText: '', colour: '', size: '', qty: 1, price: null, advance: openingPaymentRows(), expectedDate: istDatePlusDays(7), supplierId: '', note: '',
});

function orderBody(id: string, customerId: string, form: OrderForm): NewSpecialOrderRequest {
  const described = { articleText: form.articleText.trim(), colour: unlessBlank(form.colour), size: unlessBlank(form.size) };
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
  const [address] = useSearchParams();
  const preset = useQuery(customerQuery(address.get('customerId'))).data?.customer ?? null;
  const form = useForm(blankOrder);
  const { customer = preset, pair, articleText, size, qty, price, advance } = form.values;
  const save = usePosting((customerId: string, id) => createOrder(orderBody(id, customerId, form.values)), {
    inline: true,
    refresh: ORDER_QUERIES,
    onSuccess: ({ order }) => navigate(path`/special-orders/${order.id}`, { replace: true, state: { created: true } }),
  });
  const total = (qty ?? 0) * (price ?? 0);
  const isComplete = Boolean(customer && (pair || articleText.trim()) && qty);

  const termsCards = (
    <>
      <SectionCard title={t('crm.orders.advance')}>
        <PaymentRowsEditor rows={advance} onChange={(rows) => form.set({ advance: rows })} />
      </SectionCard>
      <SectionCard>
        <Stack spacing={2}>
          <DateField label={t('crm.orders.expected')} clearable min={todayIst()} {...form.field('expectedDate')} />
          <SupplierSelect label={t('crm.orders.supplier')} {...form.field('supplierId')} />
          <TextInput label={`${t('common.notes')} (${t('common.optional')})`} maxLength={200} {...form.field('note')} />
        </Stack>
      </SectionCard>
    </>
  );

  return (
    <>
      <PageHeader title={t('crm.orders.new')} back={() => navigate(-1)} />
      <Box sx={{ display: 'grid', gridTemplateColumns: { xs: 'minmax(0, 1fr)', md: '1fr 1fr' }, columnGap: 2 }}>
        <div>
          <SectionCard title={t('common.customer')}>
            <CustomerPicker required value={customer} onChange={(picked) => form.set({ customer: picked })} />
          </SectionCard>
          <SectionCard title={t('crm.orders.what')}>
            <Stack spacing={2}>
              <WantedPairField label={t('crm.orders.pickArticle')} value={pair} onChange={(chosen) => form.set({ pair: chosen, price: price ?? chosen?.mrp ?? null })}>
                <TextInput label={t('crm.orders.orText')} placeholder={t('crm.orders.textPh')} maxLength={120} {...form.field('articleText')} />
                <FieldGrid minWidth={120}>
                  <TextInput label={t('common.colour')} maxLength={40} {...form.field('colour')} />
                  <TextInput label={t('common.size')} maxLength={10} value={size} onChange={(text) => form.set({ size: text.toUpperCase() })} />
                </FieldGrid>
              </WantedPairField>
              <FieldGrid minWidth={120}>
                <IntegerField label={t('common.pairs')} min={1} max={999} {...form.field('qty')} />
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
            <Typography>{t('common.total')}: <MoneyText bold value={total} /></Typography>
            <Typography>{t('crm.orders.balance')}: <MoneyText bold value={Math.max(0, total - sumPayments(advance))} /></Typography>
          </>
        }
      >
        <Button variant="contained" size="large" disabled={!isComplete} loading={save.busy} onClick={() => customer && void save.run(customer.id)}>{t('crm.orders.save')}</Button>
      </ActionBar>
    </>
  );
}
