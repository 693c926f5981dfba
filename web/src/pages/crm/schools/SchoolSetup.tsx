export function SchoolSetup({ school, shoes }: SchoolView) {
  const t = useT();
  const mayEdit = useCurrentStaffRights().can('customers', 'edit');
  const [dialog, setDialog] = useState<'shoe' | 'details' | null>(null);
  const [removing, setRemoving] = useState<SchoolShoe | null>(null);

  const details = (
    <SectionCard title={t('crm.schools.details')} actions={mayEdit && <Button size="small" startIcon={<EditOutlinedIcon />} onClick={() => setDialog('details')}>{t('common.edit')}</Button>}>
      <DefinitionList
        rows={[
          [t('crm.schools.contact'), school.contactName],
          [t('common.mobile'), school.phone],
          [t('common.address'), school.address],
          [t('crm.schools.classes'), school.classes.join(', ') || null],
          school.notes && [t('common.notes'), school.notes],
        ]}
      />
    </SectionCard>
  );

  return (
    <DetailColumns aside={details}>
      <SectionCard flush title={t('crm.schools.uniform')} actions={mayEdit && <Button size="small" variant="outlined" startIcon={<AddIcon />} onClick={() => setDialog('shoe')}>{t('crm.schools.addShoe')}</Button>}>
        {shoes.length === 0 && <EmptyState title={t('crm.schools.needShoe')} />}
        {shoes.map((shoe) => (
          <ActionRow key={shoe.id} leading={<PhotoThumb file={shoe.photo} size={44} />} title={schoolShoeText(shoe)} sub={joinParts(t(`crm.schoolGender.${shoe.gender}`), formatRupees(shoe.mrp, 0))}>
            {mayEdit && <IconAction label={t('common.delete')} icon={DeleteOutlinedIcon} onClick={() => setRemoving(shoe)} />}
          </ActionRow>
        ))}
      </SectionCard>
      {dialog === 'shoe' && <AddSchoolShoeDialog schoolId={school.id} onClose={() => setDialog(null)} />}
      {dialog === 'details' && <SchoolFormDialog school={school} onClose={() => setDialog(null)} />}
      {removing && (
        <ConfirmDialog danger title={t('crm.schools.removeShoe')} body={schoolShoeText(removing)} confirmLabel={t('common.delete')} onConfirm={() => removeSchoolShoe(removing.id)} refresh={SCHOOL_QUERIES} onClose={() => setRemoving(null)} />
      )}
    </DetailColumns>
  );
}

function AddSchoolShoeDialog({ schoolId, onClose }: { schoolId: string; onClose: () => void }) {
  const t = useT();
  const form = useForm<{ article: Article | null; colour: string; gender: SchoolGender }>({ article: null, colour: '', gender: 'ALL' });
  const { article, colour, gender } = form.values;

  function pick(picked: Article, variant?: VariantRecord) {
    const onlyColour = picked.colours.length === 1 ? picked.colours[0]?.name : undefined;
    form.set({ article: picked, colour: variant?.colour ?? onlyColour ?? '' });
  }

  return (
    <FormDialog
      atTop
      title={t('crm.schools.addShoe')}
      submitLabel={t('common.add')}
      canSubmit={article !== null && colour !== ''}
      onSubmit={() => article && addSchoolShoe(schoolId, { articleId: article.id, colour, gender })}
      refresh={SCHOOL_QUERIES}
      onClose={onClose}
    >
      {article ? (
        <>
          <ButtonRow>
            <PhotoThumb file={article.photos[0]} size={44} />
            <Typography sx={{ flexGrow: 1, fontWeight: 600 }}>{article.articleNo} {article.name}</Typography>
            <Button size="small" onClick={() => form.set({ article: null, colour: '' })}>{t('crm.schools.change')}</Button>
          </ButtonRow>
          <ChoiceChips label={t('common.colour')} options={toOptions(article.colours.map(({ name }) => name), colourLabel)} {...form.field('colour')} />
        </>
      ) : (
        <ArticlePicker autoFocus kind="FOOTWEAR" onPick={pick} />
      )}
      <ChoiceChips label={t('crm.schools.forWhom')} options={toOptions(SCHOOL_GENDERS, (each) => t(`crm.schoolGender.${each}`))} {...form.field('gender')} />
    </FormDialog>
  );
}
