/*
 * Books shoes for a whole class at once by asking how many pairs of each size are wanted. Class,
 * shoe and the counts per size are held as separate state, and the sizes offered come from the
 * chosen shoe. Empty counts are dropped before the total is worked out and the booking posted, so
 * the footer and the request always agree.
 */
import type { SchoolView } from '@mirvo/domain/api/schools.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { namedSize } from '#topics/footwear/labels.ts';
import { FieldGrid } from '#ui/FieldGrid.tsx';
import { FormDialog } from '#ui/FormDialog.tsx';
import { IntegerField } from '#ui/IntegerField.tsx';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { unlessBlank } from '#ui/typedText.ts';
import { bookClass, SCHOOL_QUERIES } from './api.ts';
import { ClassField, genderOf, schoolShoeText } from './schoolFields.tsx';

export function ClassBookingDialog({
  school,
  shoes,
  season,
  onClose,
}: SchoolView & { season: string; onClose: () => void }) {
  const t = useT();
  const [className, setClassName] = useState(school.classes[0] ?? '');
  const [shoeId, setShoeId] = useState(shoes[0]?.id);
  // Keyed by size. An untouched size has no entry and a cleared field holds null; both mean no
  // pairs.
  const [pairs, setPairs] = useState<Record<string, number | null>>({});
  const shoe = shoes.find(({ id }) => id === shoeId);
  // A school without shoes gives an undefined `shoeId`, so nothing is shown. The hooks must stay
  // above this return, since React needs them called in the same order at each render.
  if (!shoe) return null;

  // Drops null and 0. For example { 6: 12, 7: null, 8: 0 } leaves just size 6 with 12, a total of
  // 12, and a request that names only size 6.
  const wanted = Object.entries(pairs).flatMap(([size, qty]) => (qty ? [[size, qty] as const] : []));
  const total = sumOf(wanted, ([, qty]) => qty);
  const book = (id: string) =>
    bookClass(school.id, {
      id,
      season: unlessBlank(season),
      className: className.trim(),
      schoolShoeId: shoe.id,
      gender: genderOf(shoe),
      sizes: Object.fromEntries(wanted),
    });

  // The counts are cleared because they belong to the previous shoe's sizes. If kept, a size the
  // new shoe lacks would have no field on screen yet would still be counted and booked.
  function chooseShoe(id: string) {
    setShoeId(id);
    setPairs({});
  }

  // At least one pair and a class that is not just spaces are needed to book. The choice of shoe
  // is hidden when there is only one, as it is already selected. The success message uses the
  // number of pairs from the server's answer, not the local total.
  return (
    <FormDialog
      title={t('crm.schools.wholeClass')}
      submitLabel={t('crm.schools.book')}
      canSubmit={className.trim() !== '' && total > 0}
      onSubmit={book}
      success={(booked) => t('crm.schools.bookedMsg', { count: booked.pairs })}
      refresh={SCHOOL_QUERIES}
      footer={
        <strong>
          {t('common.total')}: {total}
        </strong>
      }
      onClose={onClose}
    >
      <ClassField autoFocus classes={school.classes} value={className} onChange={setClassName} />
      {shoes.length > 1 && (
        <OptionSelect
          label={t('crm.schools.shoe')}
          options={shoes.map((each) => ({ value: each.id, label: schoolShoeText(each) }))}
          value={shoeId}
          onChange={chooseShoe}
        />
      )}
      <FieldGrid columns={6} minWidth={88} sizes>
        {shoe.sizes.map((size) => (
          <IntegerField
            key={size}
            floatLabel
            label={namedSize(size)}
            max={999}
            value={pairs[size]}
            onChange={(qty) => setPairs({ ...pairs, [size]: qty })}
            sx={{ '& input': { textAlign: 'center' } }}
          />
        ))}
      </FieldGrid>
    </FormDialog>
  );
}
