/*
 * Offers a template to download and a button to pick the file to import. The layout and language
 * live in the template form handed in by the parent, and the download reads them from there. The
 * picked file goes to steps.chooseFile, whose progress comes back as steps.busy, steps.tooBig and
 * steps.error. The two halves do not depend on each other, so a file can be picked without
 * downloading a template first.
 */
import { ARTICLE_IMPORT_LAYOUTS, type ArticleImportLayout, type ImportKindKey } from '@mirvo/domain/imports.ts';
import { LANGUAGES, type LanguageCode } from '@mirvo/domain/languages.ts';
import DownloadOutlinedIcon from '@mui/icons-material/DownloadOutlined';
import UploadFileOutlinedIcon from '@mui/icons-material/UploadFileOutlined';
import Alert from '@mui/material/Alert';
import Button from '@mui/material/Button';
import Divider from '@mui/material/Divider';
import FormControlLabel from '@mui/material/FormControlLabel';
import LinearProgress from '@mui/material/LinearProgress';
import Radio from '@mui/material/Radio';
import RadioGroup from '@mui/material/RadioGroup';
import Typography from '@mui/material/Typography';
import { useRef, type ChangeEvent } from 'react';
import { useT } from '#platform/messages.ts';
import { ErrorAlert } from '#ui/ErrorAlert.tsx';
import { FieldGrid } from '#ui/FieldGrid.tsx';
import { FilterBar } from '#ui/FilterBar.tsx';
import { Hint } from '#ui/Hint.tsx';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { THEME_COLOURS } from '#ui/theme.ts';
import { TwoLines } from '#ui/TwoLines.tsx';
import type { Form } from '#ui/useForm.ts';
import { usePosting } from '#ui/usePosting.ts';
import { downloadTemplate } from './api.ts';
import type { ImportSteps } from './useImportSteps.ts';

/**
 * Lists extensions as well as MIME types, as systems differ in which of the two they know a file
 * by. It filters what the picker offers and does not check what the file holds.
 */
const ACCEPTED_FILES = '.xlsx,.csv,application/vnd.openxmlformats-officedocument.spreadsheetml.sheet,text/csv';

/**
 * The full height makes the choices in one grid row equally tall. The :has(:checked) rule marks
 * the chosen box from the state of the radio inside it, so the rendering code need not compare
 * keys to style it.
 */
const LAYOUT_ROW = {
  height: '100%',
  m: 0,
  py: 1,
  pr: 1.5,
  border: 1,
  borderRadius: 1,
  borderColor: 'divider',
  '&:has(:checked)': { borderColor: 'primary.main', bgcolor: THEME_COLOURS.chipFill },
};

/**
 * The layout is held for each kind of import, though the radios appear for articles alone;
 * downloadTemplate sends null in its place for the other kinds.
 */
export interface TemplateChoice {
  layout: ArticleImportLayout;
  language: LanguageCode;
}

interface Props {
  kind: ImportKindKey;
  template: Form<TemplateChoice>;
  steps: ImportSteps;
}

/**
 * The radio group has a value but no handler. Each radio sets its own key from the list, so the
 * form receives a typed layout and not the plain string that the event carries.
 */
export function UploadSection({ kind, template, steps }: Props) {
  const t = useT();
  // Reaches the hidden file input, so that the styled button can open the picker by passing its
  // click on.
  const chooser = useRef<HTMLInputElement>(null);
  const { layout, language } = template.values;
  // The callback is made anew on each render and so uses the layout and language now on screen.
  // The button is disabled while download.busy is set, which keeps a second click from starting
  // another download.
  const download = usePosting(() => downloadTemplate(kind, layout, language));

  function choose({ target }: ChangeEvent<HTMLInputElement>) {
    // The file has to be taken out before the value is cleared, because clearing it also empties
    // target.files.
    const file = target.files?.[0];
    // Else the same file, put right and picked again, would be no change.
    target.value = '';
    // There is no file when the picker was closed without a choice, and then the current steps are
    // left as they are.
    if (file) steps.chooseFile(file);
  }

  return (
    <SectionCard title={t(`imports.kinds.${kind}`)}>
      <BlockHeading title={t('imports.tpl.title')} sub={t(`imports.tpl.sub.${kind}`)} />
      {kind === 'articles' && (
        <RadioGroup aria-label={t('imports.tpl.layoutLabel')} value={layout} sx={{ display: 'block', mb: 2.5 }}>
          <FieldGrid columns={3} minWidth={260}>
            {ARTICLE_IMPORT_LAYOUTS.map((key) => (
              <FormControlLabel
                key={key}
                value={key}
                control={<Radio onChange={() => template.set({ layout: key })} />}
                label={<TwoLines main={t(`imports.tpl.layouts.${key}`)} sub={t(`imports.tpl.layoutSub.${key}`)} />}
                sx={LAYOUT_ROW}
              />
            ))}
          </FieldGrid>
        </RadioGroup>
      )}
      <FilterBar>
        <OptionSelect
          label={t('imports.tpl.language')}
          options={LANGUAGES.map(({ code, label }) => ({ value: code, label }))}
          {...template.field('language')}
        />
        <Button
          variant="outlined"
          startIcon={<DownloadOutlinedIcon />}
          disabled={download.busy}
          onClick={() => void download.run()}
        >
          {t('imports.tpl.download')}
        </Button>
      </FilterBar>
      <Divider sx={{ mb: 2 }} />
      <BlockHeading title={t('imports.upload.title')} sub={t('imports.upload.sub')} />
      <Button
        size="large"
        variant="contained"
        startIcon={<UploadFileOutlinedIcon />}
        disabled={steps.busy}
        onClick={() => chooser.current?.click()}
        sx={{ mb: 2 }}
      >
        {t(steps.busy ? 'imports.upload.reading' : 'imports.upload.choose')}
      </Button>
      <input ref={chooser} hidden type="file" accept={ACCEPTED_FILES} onChange={choose} />
      {steps.busy && <LinearProgress aria-label={t('imports.upload.reading')} />}
      {steps.tooBig && <Alert severity="error">{t('imports.upload.tooBig')}</Alert>}
      <ErrorAlert error={steps.error} />
    </SectionCard>
  );
}

/**
 * The h3 element puts the text into the page's heading outline, while the variant, left at its
 * default, keeps the size of body text.
 */
function BlockHeading({ title, sub }: { title: string; sub: string }) {
  return (
    <>
      <Typography component="h3" sx={{ fontWeight: 600 }}>
        {title}
      </Typography>
      <Hint sx={{ mb: 2 }}>{sub}</Hint>
    </>
  );
}
