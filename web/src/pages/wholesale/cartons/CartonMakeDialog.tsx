/*
 * Creates cartons of one article in two steps: first an article is picked, then its colour, set
 * ratio, sets per carton and number of cartons are chosen. The article is kept in its own state
 * and the rest in a form, and the request is worked out from both on each render. While any part
 * is absent the request is null, which blocks submitting. The cartons made are passed to the
 * caller through onMade.
 */
import type { Article } from '@mirvo/domain/api/articles.ts';
import type { WholesaleCarton } from '@mirvo/domain/api/wholesale/cartons.ts';
import { pairsPerSet } from '@mirvo/domain/footwear.ts';
import Button from '@mui/material/Button';
import { useState } from 'react';
import { useLookupMasters } from '#platform/masters.ts';
import { useT } from '#platform/messages.ts';
import { ArticlePicker } from '#topics/footwear/ArticlePicker.tsx';
import { colourLabel, pairsText } from '#topics/footwear/labels.ts';
import { FieldGrid } from '#ui/FieldGrid.tsx';
import { joinParts } from '#ui/format.ts';
import { Hint } from '#ui/Hint.tsx';
import { IntegerField } from '#ui/IntegerField.tsx';
import { namedOptions, toOptions } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { useForm } from '#ui/useForm.ts';
import { wholesaleApi } from '../api.ts';
import { fittingRatios } from '../entry/blocks.ts';
import { SetMakeUp } from '../entry/SetRows.tsx';
import { WholesaleDialog } from '../kit/dialogs.tsx';
import { Wrap } from '../kit/text.tsx';

interface Props {
  onMade: (made: WholesaleCarton[]) => void;
  onClose: () => void;
}

interface CartonForm {
  colour: string;
  /** Empty while the article's usual set applies. */
  ratioId: string;
  /**
   * Null stands for an emptied number field, which leaves the request incomplete.
   */
  sets: number | null;
  count: number | null;
}

export function CartonMakeDialog({ onMade, onClose }: Props) {
  const t = useT();
  const { ratiosFor } = useLookupMasters();
  // Null means the picker is shown. The change button sets it back to null, and the form is then
  // reset by the next pick, not by the button.
  const [article, setArticle] = useState<Article | null>(null);
  const form = useForm<CartonForm>({ colour: '', ratioId: '', sets: 1, count: 1 });
  const { colour, ratioId, sets, count } = form.values;
  const colours = article?.colours.map(({ name }) => name) ?? [];
  // Ratios are looked up by the article's size scale and then narrowed to those that fit the
  // article.
  const fitting = article && fittingRatios(article, ratiosFor(article.sizeScaleId));
  // An empty or unknown ratioId finds nothing and falls back to the usual ratio. If there is no
  // usual one either, `ratio` is undefined, the error hint appears and the request stays null. The
  // select shows `ratio.id` and not the form's own value, so its `value` must come after the
  // spread; otherwise it would be empty while the usual ratio applies.
  const ratio = fitting?.ratios.find(({ id }) => id === ratioId) ?? fitting?.usual;
  // The truth tests also reject 0 for sets and count, not just null. The resolved `ratio.id` is
  // sent, so the server gets a definite ratio even when the user never chose one.
  const request =
    article && colour && ratio && sets && count
      ? { articleId: article.id, colour, setRatioId: ratio.id, sets, count }
      : null;

  // Colour and ratio belong to the article, so both are reset for the new one: the first colour is
  // preselected, or none if it has no colours, and the ratio returns to the usual. Sets and count
  // are kept.
  function pick(picked: Article) {
    setArticle(picked);
    form.set({ colour: picked.colours[0]?.name ?? '', ratioId: '' });
  }

  // The id for the new record comes from the dialog's submit callback. The pairs preview
  // multiplies the pairs in one set by the sets, so 12 pairs and 2 sets show 24; while the sets
  // field is empty it counts as 1, though submitting is blocked.
  return (
    <WholesaleDialog
      title={t('wholesale.carton.new')}
      submitLabel={t('wholesale.carton.make')}
      canSubmit={request !== null}
      onSubmit={(id) => request && wholesaleApi.cartonCreate({ id, ...request })}
      onSuccess={(made) => made && onMade(made)}
      onClose={onClose}
    >
      {article && fitting ? (
        <>
          <Wrap spread>
            <b>{joinParts(article.articleNo, article.name)}</b>
            <Button size="small" onClick={() => setArticle(null)}>
              {t('wholesale.carton.change')}
            </Button>
          </Wrap>
          <OptionSelect
            label={t('common.colour')}
            options={toOptions(colours, colourLabel)}
            {...form.field('colour')}
          />
          {ratio ? (
            <>
              <OptionSelect
                label={t('wholesale.entry.setRatio')}
                options={namedOptions(fitting.ratios)}
                {...form.field('ratioId')}
                value={ratio.id}
              />
              <Wrap>
                <SetMakeUp {...ratio} /> = <b>{pairsText(pairsPerSet(ratio) * (sets ?? 1))}</b>
              </Wrap>
            </>
          ) : (
            <Hint color="error">{t('wholesale.carton.noRatio')}</Hint>
          )}
          <FieldGrid minWidth={130}>
            <IntegerField autoFocus label={t('wholesale.carton.setsEach')} min={1} max={1000} {...form.field('sets')} />
            <IntegerField label={t('wholesale.carton.count')} min={1} max={500} {...form.field('count')} />
          </FieldGrid>
          <Hint>{t('wholesale.carton.help')}</Hint>
        </>
      ) : (
        <ArticlePicker autoFocus inStockOnly onPick={pick} />
      )}
    </WholesaleDialog>
  );
}
