const VIEWS = ['schools', 'plan'] as const;

export function SchoolsPage() {
  const t = useT();
  const navigate = useNavigate();
  const { can } = useCurrentStaffRights();
  const [view, setView] = useAddressChoice('tab', VIEWS, 'schools');
  const [adding, setAdding] = useState(false);
  return (
    <>
      <PageHeader title={t('crm.schools.title')} actions={can('customers', 'create') && <Button variant="contained" startIcon={<AddIcon />} onClick={() => setAdding(true)}>{t('crm.schools.add')}</Button>} />
      <FilterChips value={view} onChange={setView} options={toOptions(VIEWS, (each) => t(`crm.schools.tab.${each}`))} />
      {view === 'schools' ? <SchoolCards /> : <SeasonPlan />}
      {adding && <SchoolFormDialog onSaved={({ id }) => navigate(path`/schools/${id}?tab=setup`)} onClose={() => setAdding(false)} />}
    </>
  );
}

function SchoolCards() {
  const t = useT();
  const navigate = useNavigate();
  const list = useQuery(schoolListQuery);
  return (
    <Loaded query={list}>
      {(schools) => (
        <CardGrid empty={<EmptyState title={t('crm.schools.empty')} sub={t('crm.schools.emptyHelp')} />}>
          {schools.map(({ id, name, contactName, phone, shoes, bookedPairs, active }) => (
            <RecordCard key={id} title={name} onClick={() => navigate(path`/schools/${id}`)}>
              <Hint>{joinParts(contactName, phone)}</Hint>
              <ButtonRow>
                <ToneChip label={t('crm.schools.shoesN', { count: shoes })} />
                <ToneChip label={t('crm.schools.bookedN', { count: bookedPairs })} tone={bookedPairs > 0 ? 'warning' : 'default'} />
                {!active && <ToneChip label={t('crm.schools.inactive')} />}
              </ButtonRow>
            </RecordCard>
          ))}
        </CardGrid>
      )}
    </Loaded>
  );
}

function SeasonPlan() {
  const t = useT();
  const season = useSeason();
  const plan = useQuery(seasonPlanQuery(season.settled));
  return (
    <>
      <FilterBar>
        <SeasonField {...season.field} />
        <Hint>{t('crm.schools.planHelp')}</Hint>
      </FilterBar>
      <Loaded query={plan}>{(demand) => <DemandView demand={demand} />}</Loaded>
    </>
  );
}
