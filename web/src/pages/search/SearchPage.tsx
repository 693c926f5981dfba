/*
 * Draws the search screen: one box to type or scan into, with the hits in groups beneath it.
 * useSearch holds the typed text, the committed text that is searched for, and the answer; this
 * component only turns key presses, scans and the clear button into calls of setText and commit.
 * Enter opens the one exact hit if there is one for the text in the box, and otherwise commits
 * that text at once.
 */
import ClearIcon from '@mui/icons-material/Clear';
import SearchIcon from '@mui/icons-material/Search';
import CircularProgress from '@mui/material/CircularProgress';
import IconButton from '@mui/material/IconButton';
import { type KeyboardEvent, useRef } from 'react';
import { useNavigate } from 'react-router';
import { useT } from '#platform/messages.ts';
import { CameraScanButton } from '#topics/footwear/CameraScanButton.tsx';
import { EmptyState } from '#ui/EmptyState.tsx';
import { ErrorAlert } from '#ui/ErrorAlert.tsx';
import { Outdated } from '#ui/Outdated.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import { searchResultPath } from './hitKinds.ts';
import { ExactMatchCard, HitGroup } from './SearchHits.tsx';
import { useSearch } from './useSearch.ts';

export function SearchPage() {
  const t = useT();
  const navigate = useNavigate();
  const box = useRef<HTMLInputElement>(null);
  const { text, setText, committed, commit, query, tooShort, groups, outdated, nothingFound, exactHit } = useSearch();

  // Escape empties the box by the same route as typing, through setText. Other keys than Enter
  // stop at the second check.
  function onKeyDown({ key }: KeyboardEvent) {
    if (key === 'Escape') setText('');
    if (key !== 'Enter') return;
    // The exact hit belongs to the committed text, so it counts only while the box still holds
    // that text. With "A-1" committed and "A-12" typed, the two differ and Enter commits "A-12"
    // instead of opening the screen of "A-1".
    const screen = exactHit && text.trim() === committed && searchResultPath(exactHit);
    // A hit may have no path at all; Enter then commits the text as if there were no exact hit.
    if (screen) void navigate(screen);
    else commit(text);
  }

  // The clear button is drawn only while the box has text, so the focus goes back to the box
  // instead of being lost with the button.
  function clear() {
    commit('');
    box.current?.focus();
  }

  return (
    <>
      <PageHeader title={t('searchPage.title')} subtitle={t('searchPage.sub')} />
      <SectionCard>
        <TextInput
          autoFocus
          code="find"
          size="medium"
          inputRef={box}
          aria-label={t('searchPage.title')}
          placeholder={t('searchPage.placeholder')}
          helperText={t('searchPage.hint')}
          maxLength={200}
          value={text}
          onChange={setText}
          htmlInput={{
            role: 'searchbox',
            enterKeyHint: 'search',
            autoCorrect: 'off',
            autoCapitalize: 'none',
            spellCheck: false,
            onKeyDown,
          }}
          sx={{ '& input': { fontSize: { xs: 17, sm: 19 }, textOverflow: 'ellipsis' } }}
          start={query.isFetching ? <CircularProgress size={24} aria-label={t('common.loading')} /> : <SearchIcon />}
          end={
            <>
              {text && (
                <IconButton aria-label={t('searchPage.clear')} onClick={clear}>
                  <ClearIcon />
                </IconButton>
              )}
              <CameraScanButton onCode={commit} />
            </>
          }
        />
      </SectionCard>
      <ErrorAlert error={query.error} onRetry={query.refetch} />
      {exactHit && <ExactMatchCard hit={exactHit} />}
      {tooShort && <EmptyState title={t('searchPage.start')} sub={t('searchPage.examples')} />}
      {nothingFound && <EmptyState title={t('searchPage.none', { q: committed })} sub={t('searchPage.noneHint')} />}
      <Outdated when={outdated}>
        {groups.map((group) => (
          <HitGroup key={group.type} {...group} />
        ))}
      </Outdated>
    </>
  );
}
