/*
 * Lists the shoes a school prescribes beside the school's own details, and lets staff with the
 * edit right change both. The component keeps no copy of the shoes: adding or removing one
 * refreshes the school queries, and the new list arrives through the props. Local state only tells
 * which dialog is open and which shoe is about to be removed. Adding a shoe means picking an
 * article, then a colour of it, and whom it is for.
 */
import type { Article, VariantRecord } from '@mirvo/domain/api/articles.ts';
import type { SchoolShoe, SchoolView } from '@mirvo/domain/api/schools.ts';
import { SCHOOL_GENDERS, type SchoolGender } from '@mirvo/domain/crm.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import DeleteOutlinedIcon from '@mui/icons-material/DeleteOutlined';
import EditOutlinedIcon from '@mui/icons-material/EditOutlined';
import Button from '@mui/material/Button';
import Typography from '@mui/material/Typography';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { ArticlePicker } from '#topics/footwear/ArticlePicker.tsx';
import { colourLabel } from '#topics/footwear/labels.ts';
import { PhotoThumb } from '#topics/footwear/PhotoThumb.tsx';
import { ActionRow } from '#ui/ActionRow.tsx';
import { AddButton } from '#ui/AddButton.tsx';
import { ButtonRow } from '#ui/ButtonRow.tsx';
import { ChoiceChips } from '#ui/ChoiceChips.tsx';
import { ConfirmDialog } from '#ui/ConfirmDialog.tsx';
import { DefinitionList } from '#ui/DefinitionList.tsx';
import { DetailColumns } from '#ui/DetailColumns.tsx';
import { EmptyState } from '#ui/EmptyState.tsx';
import { joinParts } from '#ui/format.ts';
import { FormDialog } from '#ui/FormDialog.tsx';
import { IconAction } from '#ui/IconAction.tsx';
import { toOptions } from '#ui/options.ts';
import { SectionCard } from '#ui/SectionCard.tsx';
import { useForm } from '#ui/useForm.ts';
import { addSchoolShoe, removeSchoolShoe, SCHOOL_QUERIES } from './api.ts';
import { schoolShoeText } from './schoolFields.tsx';
import { SchoolFormDialog } from './SchoolFormDialog.tsx';

/**
 * The edit right governs all the controls here, those for adding, editing and deleting. Without it
 * the same content is shown as plain reading.
 */
export function SchoolSetup({ school, shoes }: SchoolView) {
  const t = useT();
  const mayEdit = useCurrentStaffRights().can('customers', 'edit');
  // One value for both dialogs, so the shoe dialog and the details dialog cannot be open together.
  // Null means neither.
  const [dialog, setDialog] = useState<'shoe' | 'details' | null>(null);
  // Holds the whole shoe rather than its id, because the confirmation names the shoe and then
  // deletes by its id.
  const [removing, setRemoving] = useState<SchoolShoe | null>(null);

  // An empty class list joins to '', which is turned into null so that it counts as missing like
  // the other fields. Notes are treated differently: without any, the entry itself is falsy
  // instead of a row with a label.
  const details = (
    <SectionCard
      title={t('crm.schools.details')}
      actions={
        mayEdit && (
          <Button size="small" startIcon={<EditOutlinedIcon />} onClick={() => setDialog('details')}>
            {t('common.edit')}
          </Button>
        )
      }
    >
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

  // The dialogs are mounted only while open, so each opening starts with fresh form state and
  // nothing typed before a cancel comes back.
  return (
    <DetailColumns aside={details}>
      <SectionCard
        flush
        title={t('crm.schools.uniform')}
        actions={
          mayEdit && (
            <AddButton
              label={t('crm.schools.addShoe')}
              size="small"
              variant="outlined"
              onClick={() => setDialog('shoe')}
            />
          )
        }
      >
        {shoes.length === 0 && <EmptyState title={t('crm.schools.needShoe')} />}
        {shoes.map((shoe) => (
          <ActionRow
            key={shoe.id}
            leading={<PhotoThumb file={shoe.photo} size={44} />}
            title={schoolShoeText(shoe)}
            sub={joinParts(t(`crm.schoolGender.${shoe.gender}`), formatRupees(shoe.mrp, 0))}
          >
            {mayEdit && (
              <IconAction label={t('common.delete')} icon={DeleteOutlinedIcon} onClick={() => setRemoving(shoe)} />
            )}
          </ActionRow>
        ))}
      </SectionCard>
      {dialog === 'shoe' && <AddSchoolShoeDialog schoolId={school.id} onClose={() => setDialog(null)} />}
      {dialog === 'details' && <SchoolFormDialog school={school} onClose={() => setDialog(null)} />}
      {removing && (
        <ConfirmDialog
          danger
          title={t('crm.schools.removeShoe')}
          body={schoolShoeText(removing)}
          confirmLabel={t('common.delete')}
          onConfirm={() => removeSchoolShoe(removing.id)}
          refresh={SCHOOL_QUERIES}
          onClose={() => setRemoving(null)}
        />
      )}
    </DetailColumns>
  );
}

/**
 * Works in two steps inside one dialog. While no article is set the picker is shown, and once
 * there is one its photo, name and colours take the picker's place. The choice of gender is there
 * in both steps.
 */
function AddSchoolShoeDialog({ schoolId, onClose }: { schoolId: string; onClose: () => void }) {
  const t = useT();
  // The type is spelled out because the starting values alone would infer article as null for
  // good. ALL is the starting gender, so a shoe worn by everyone needs no further choice.
  const form = useForm<{ article: Article | null; colour: string; gender: SchoolGender }>({
    article: null,
    colour: '',
    gender: 'ALL',
  });
  const { article, colour, gender } = form.values;

  // Article and colour are set together, so a colour left from an earlier article cannot stay
  // behind. The picker may also hand over a variant, whose colour is then taken as the choice.
  function pick(picked: Article, variant?: VariantRecord) {
    // An article that comes in black only has its colour filled in. With black and brown and no
    // variant this is undefined, the colour becomes '' and the add button stays disabled until one
    // is chosen.
    const onlyColour = picked.colours.length === 1 ? picked.colours[0]?.name : undefined;
    form.set({ article: picked, colour: variant?.colour ?? onlyColour ?? '' });
  }

  // Going back to change the article clears the colour too but keeps the gender. The article check
  // inside onSubmit repeats canSubmit because TypeScript does not carry that condition into the
  // callback.
  return (
    <FormDialog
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
            <PhotoThumb file={article.photos?.[0]} size={44} />
            <Typography sx={{ flexGrow: 1, fontWeight: 600 }}>
              {article.articleNo} {article.name}
            </Typography>
            <Button size="small" onClick={() => form.set({ article: null, colour: '' })}>
              {t('crm.schools.change')}
            </Button>
          </ButtonRow>
          <ChoiceChips
            label={t('common.colour')}
            options={toOptions(
              article.colours.map(({ name }) => name),
              colourLabel,
            )}
            {...form.field('colour')}
          />
        </>
      ) : (
        <ArticlePicker autoFocus kind="FOOTWEAR" onPick={pick} />
      )}
      <ChoiceChips
        label={t('crm.schools.forWhom')}
        options={toOptions(SCHOOL_GENDERS, (each) => t(`crm.schoolGender.${each}`))}
        {...form.field('gender')}
      />
    </FormDialog>
  );
}
