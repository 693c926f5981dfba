/*
 * Lets the user tick colours from the masters, type others with a shade of their own, and attach
 * one photo to each chosen colour and up to four to the article. Chips, typed names and the remove
 * buttons work on one list, the colours field of the form, reached through useTypedItems. A colour
 * enters that list by way of otherColour, which yields nothing for a name already there, and
 * leaves it by way of withoutColour, which holds on to the colours of the stored article.
 */
import CloseIcon from '@mui/icons-material/Close';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Chip from '@mui/material/Chip';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import { type SyntheticEvent, useState } from 'react';
import { useLookupMasters } from '#platform/masters.ts';
import { useT } from '#platform/messages.ts';
import { ColourDot } from '#topics/footwear/ColourDot.tsx';
import { colourLabel } from '#topics/footwear/labels.ts';
import { Hint } from '#ui/Hint.tsx';
import { IconAction } from '#ui/IconAction.tsx';
import { namedIn } from '#ui/names.ts';
import { PhotoPicker } from '#ui/PhotoPicker.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import { useTypedItems } from '#ui/useTypedItems.ts';
import type { ArticleColour } from './articleForm.ts';
import { hasColour, otherColour, withoutColour } from './picks.ts';
import type { ArticleEditor } from './useArticleEditor.ts';

const ROW = { display: 'flex', alignItems: 'center', gap: 1 };
const SHADE_PICKER = {
  flexShrink: 0,
  width: 48,
  height: 40,
  p: 0.25,
  border: 1,
  borderColor: 'divider',
  borderRadius: 1,
  bgcolor: 'background.paper',
  cursor: 'pointer',
};

export function ColoursStep({ form, saved }: ArticleEditor) {
  const t = useT();
  const masters = useLookupMasters();
  // Binds the typed text and the colour list to the form field. OtherColour receives this same
  // object, so a chip and the text box cannot drift apart over what is listed.
  const other = useTypedItems(form.field('colours'));
  const { listed: colours } = other;
  // Empty for a new article, where any colour may be removed again. For a stored one these are the
  // colours that have to stay.
  const savedColours = saved?.colours ?? [];
  // Adds or removes, depending on what otherColour returns. An empty result means that the colour
  // is listed already, so the press takes it off; otherwise the first item is the one to add.
  // Chips and the remove buttons both end up here.
  function toggle(colour: Pick<ArticleColour, 'name' | 'hex'>) {
    const [added] = otherColour(colours, colour);
    // Both the stored name and its translated label are passed along, as the text box may hold
    // either of them for the same colour.
    if (added) other.press(added, [colour.name, colourLabel(colour.name)]);
    else other.change(withoutColour(colours, colour.name, savedColours));
  }
  // Works from the form as it is at the moment of the call, not from the list of this render, so a
  // photo that arrives after another change does not undo that change. Colours are matched by
  // exact name, and null takes the photo away.
  const setPhoto = (name: string, photo: string | null) =>
    form.set((now) => ({
      colours: now.colours.map((colour) => (colour.name === name ? { ...colour, photo } : colour)),
    }));

  return (
    <>
      <SectionCard title={t('stock.wizard.steps.colours')}>
        <Stack spacing={1.5}>
          <Hint>{t('stock.wizard.tickColours')}</Hint>
          <Box sx={{ ...ROW, flexWrap: 'wrap' }}>
            {masters.colours.map((colour) => {
              const ticked = hasColour(colours, colour.name);
              return (
                <Chip
                  key={colour.id}
                  icon={<ColourDot hex={colour.hex} size={18} />}
                  label={colourLabel(colour.name)}
                  aria-pressed={ticked}
                  variant={ticked ? 'filled' : 'outlined'}
                  color={ticked ? 'primary' : 'default'}
                  onClick={() => toggle(colour)}
                  sx={{ height: 40, px: 0.75, borderRadius: 20, fontSize: 14 }}
                />
              );
            })}
          </Box>
          <OtherColour {...other} />
          {colours.length > 0 && <Hint>{t('stock.wizard.colourPhotos')}</Hint>}
          {colours.map((colour) => (
            <ColourPhoto
              key={colour.name}
              colour={colour}
              onPhoto={(photo) => setPhoto(colour.name, photo)}
              onRemove={hasColour(savedColours, colour.name) ? undefined : () => toggle(colour)}
            />
          ))}
          {saved && <Hint variant="caption">{t('stock.wizard.growOnly')}</Hint>}
        </Stack>
      </SectionCard>
      <SectionCard title={t('stock.wizard.photos')}>
        <PhotoPicker kind="article" max={4} {...form.field('photos')} />
      </SectionCard>
    </>
  );
}

/**
 * Takes a colour that has no chip, as a name and a shade. Text and list belong to the caller's
 * useTypedItems; only the hand-picked shade is kept here.
 */
function OtherColour({ text, listed, type, add }: ReturnType<typeof useTypedItems<ArticleColour>>) {
  const t = useT();
  const { colours } = useLookupMasters();
  // Null means that no shade was picked by hand, which lets a known colour show its own.
  const [picked, setPicked] = useState<string | null>(null);
  // Builds the colour for a typed name. A name or label found in the masters is replaced by the
  // master's name, so both spellings lead to one colour. The picked shade wins over the master's,
  // and grey stands in when neither exists, because a colour input needs a full hex value.
  const colourOf = (typed: string, shade: string | null) => {
    const known = namedIn(colours, typed, ({ name }) => [name, colourLabel(name)]);
    return { name: known?.name ?? typed, hex: shade ?? known?.hex ?? '#8A8A8A' };
  };
  const colour = colourOf(text, picked);

  // Runs for a change of name and for a change of shade, as either one alters the item that would
  // be added. The shade comes in as an argument because picked keeps its old value until the next
  // render.
  function enter(typed: string, shade: string | null) {
    setPicked(shade);
    type(typed, otherColour(listed, colourOf(typed, shade)));
  }

  return (
    <Box
      component="form"
      onSubmit={(event: SyntheticEvent) => {
        // Without this the browser would submit the form itself and reload the page, losing what
        // was entered.
        event.preventDefault();
        // The next name starts from its own shade again. The colour being added is not affected,
        // since enter has already passed its shade on.
        setPicked(null);
        add();
      }}
      sx={{ ...ROW, maxWidth: 460 }}
    >
      <TextInput
        label={t('stock.wizard.otherColour')}
        maxLength={40}
        value={text}
        onChange={(typed) => enter(typed, picked)}
        // One that is listed already is not added, and the next name replaces it.
        onKeyDown={({ key, target }) => {
          // Selects the whole text, so that typing on overwrites it. While the name is listed
          // already the submit button is disabled, which also keeps Enter from submitting, and
          // this handler still runs.
          if (key === 'Enter' && target instanceof HTMLInputElement) target.select();
        }}
      />
      <Box
        component="input"
        type="color"
        aria-label={t('stock.wizard.shade')}
        value={colour.hex}
        onChange={(event) => enter(text, event.target.value)}
        sx={SHADE_PICKER}
      />
      <Button
        type="submit"
        variant="outlined"
        disabled={otherColour(listed, colour).length === 0}
        sx={{ flexShrink: 0 }}
      >
        {t('common.add')}
      </Button>
    </Box>
  );
}

interface ColourPhotoProps {
  colour: ArticleColour;
  onPhoto: (photo: string | null) => void;
  /**
   * Left out for a colour of the stored article, and the row then shows no remove button.
   */
  onRemove?: () => void;
}

/**
 * Fits a single photo to a picker that works with lists: a photo becomes a list of one, none
 * becomes an empty list, and an emptied list comes back as null.
 */
function ColourPhoto({ colour: { name, hex, photo }, onPhoto, onRemove }: ColourPhotoProps) {
  const t = useT();
  return (
    <Box role="group" aria-label={colourLabel(name)} sx={ROW}>
      <ColourDot hex={hex} size={18} />
      <Typography sx={{ width: { xs: 90, sm: 160 }, flexShrink: 0, fontWeight: 600, overflowWrap: 'anywhere' }}>
        {colourLabel(name)}
      </Typography>
      <PhotoPicker kind="article" max={1} value={photo ? [photo] : []} onChange={([file]) => onPhoto(file ?? null)} />
      {onRemove && (
        <IconAction label={t('stock.wizard.removeColour')} icon={CloseIcon} onClick={onRemove} sx={{ ml: 'auto' }} />
      )}
    </Box>
  );
}
