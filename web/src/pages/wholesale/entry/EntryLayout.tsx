import Box from '@mui/material/Box';
import Stack from '@mui/material/Stack';
import { type ReactNode, useRef, useState } from 'react';
import { useT } from '#platform/messages.ts';
import { ArticlePicker } from '#topics/footwear/ArticlePicker.tsx';
import { EmptyState } from '#ui/EmptyState.tsx';
import { useIsNarrowScreen } from '#ui/screen.ts';
import { SectionCard } from '#ui/SectionCard.tsx';
import { SaveFoot, SideColumn } from '#ui/SideColumn.tsx';
import { ArticleEntryCard } from './ArticleEntryCard.tsx';
import { withArticle } from './blocks.ts';
import { PartyHeaderCard } from './PartyHeaderCard.tsx';
import type { PartyEntry } from './usePartyEntry.ts';

interface Props {
  entry: PartyEntry;
  /** Stands above the party. */
  head?: ReactNode;
  /** The figures, kept in view beside the articles. */
  summary: ReactNode;
  saveButton: ReactNode;
  /** Further cards under the articles. */
  children?: ReactNode;
  /** See `ArticlePicker`. */
  onOtherCode?: (code: string) => Promise<boolean>;
}

/** The body of the three entry screens. Until a party is chosen there is nothing else to enter. */
export function EntryLayout({ entry, head, summary, saveButton, children, onOtherCode }: Props) {
  const t = useT();
  const narrow = useIsNarrowScreen();
  const { party } = entry;
  const gridTemplateColumns = { xs: 'minmax(0, 1fr)', lg: 'minmax(0, 2fr) minmax(0, 1fr)' };
  return (
    <Box sx={{ display: 'grid', gridTemplateColumns, columnGap: 2, alignItems: 'start' }}>
      <div>
        {head}
        <PartyHeaderCard party={party} onChange={entry.setParty} autoFocus={!narrow && !party} />
        {party ? (
          <>
            <ArticleEntryList customerId={party.id} entry={entry} onOtherCode={onOtherCode} />
            {children}
          </>
        ) : (
          <EmptyState title={t('wholesale.bill.pickParty')} />
        )}
      </div>
      {party && (
        <SideColumn from="lg">
          <SectionCard>
            <Stack spacing={2}>{summary}</Stack>
          </SectionCard>
          <SaveFoot>{saveButton}</SaveFoot>
        </SideColumn>
      )}
    </Box>
  );
}

function ArticleEntryList({
  customerId,
  entry,
  onOtherCode,
}: Pick<Props, 'entry' | 'onOtherCode'> & { customerId: string }) {
  const t = useT();
  const { blocks, setBlocks } = entry;
  /** The article picked last, whose pairs come next. None of those that have waited for their party. */
  const [newest, setNewest] = useState<{ articleId: string; colour?: string; size?: string }>();
  const picker = useRef<HTMLInputElement>(null);
  return (
    <>
      {blocks.map((block, index) => (
        <ArticleEntryCard
          key={block.articleId}
          block={block}
          customerId={customerId}
          autoFocus={block.articleId === newest?.articleId && newest}
          onEnd={() => picker.current?.focus()}
          onChange={(changed) => setBlocks(blocks.with(index, changed))}
          onRemove={() => setBlocks(blocks.toSpliced(index, 1))}
        />
      ))}
      <Box sx={{ mb: 2 }}>
        <ArticlePicker
          label={t('wholesale.entry.addArticle')}
          autoFocus
          inputRef={picker}
          exclude={blocks.map((block) => block.articleId)}
          onOtherCode={onOtherCode}
          onPick={(article, pair) => {
            const isListed = blocks.some(({ articleId }) => articleId === article.id);
            setBlocks((old) => withArticle(old, article, pair));
            if (pair || !isListed) setNewest({ articleId: article.id, colour: pair?.colour, size: pair?.size });
            return pair !== undefined || !isListed;
          }}
        />
      </Box>
    </>
  );
}
