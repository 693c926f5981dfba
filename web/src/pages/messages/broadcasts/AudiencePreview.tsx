/*
 * Sums up a checked offer before it is sent: how many customers it reaches, how they divide by
 * language, the text for each language and a few of their names. It keeps no state and works only
 * from the preview it is given, so the numbers are those of the moment when the preview was made.
 */
import type { BroadcastPreview } from '@mirvo/domain/api/broadcasts.ts';
import { LANGUAGES, type LanguageCode } from '@mirvo/domain/languages.ts';
import Alert from '@mui/material/Alert';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import { useT } from '#platform/messages.ts';
import { FieldGrid } from '#ui/FieldGrid.tsx';
import { joinParts } from '#ui/format.ts';
import { Hint } from '#ui/Hint.tsx';
import { PreviewBubble } from '../PreviewBubble.tsx';

const NAMES_SHOWN = 10;

/** `language` is the tab being written in, whose text shows even when no customer reads it. */
export function AudiencePreview({ preview, language }: { preview: BroadcastPreview; language: LanguageCode }) {
  const t = useT();
  const { count, byLanguage, texts, sample, tooMany, max, mode } = preview;
  // An empty sample gives '', which hides the whole line of names. The ellipsis goes by the full
  // count: 25 customers show up to ten names and '…', while exactly 10 show no '…'.
  const names = sample
    .slice(0, NAMES_SHOWN)
    .map(({ name }) => name)
    .join(', ');
  // The warning for no customers and the share notice exclude each other, but the error for too
  // many can stand beside the share notice.
  return (
    <Stack spacing={1.5} sx={{ p: 2, borderRadius: 1, bgcolor: 'background.default' }}>
      <div>
        <Typography role="status" sx={{ fontWeight: 700 }}>
          {t('messages.bc.willReach', { count })}
        </Typography>
        <Hint>{joinParts(...LANGUAGES.map(({ code, label }) => `${label}: ${byLanguage[code] ?? 0}`))}</Hint>
      </div>
      {tooMany && <Alert severity="error">{t('messages.bc.tooMany', { max })}</Alert>}
      {count === 0 && <Alert severity="warning">{t('messages.bc.noAudience')}</Alert>}
      {count > 0 && mode === 'SHARE' && <Alert severity="info">{t('messages.bc.shareMode', { count })}</Alert>}
      <FieldGrid columns={3} minWidth={240}>
        {LANGUAGES.filter(({ code }) => byLanguage[code] || code === language).map(({ code, label }) => (
          <PreviewBubble key={code} label={label} text={texts[code]} />
        ))}
      </FieldGrid>
      {names && (
        <Hint>
          {t('messages.bc.sample')}: {names}
          {count > NAMES_SHOWN && '…'}
        </Hint>
      )}
    </Stack>
  );
}
