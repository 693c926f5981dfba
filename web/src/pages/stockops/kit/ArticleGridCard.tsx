import type { Article } from '@mirvo/domain/api/articles.ts';
import DeleteOutlinedIcon from '@mui/icons-material/DeleteOutlined';
import type { ReactNode } from 'react';
import { useT } from '#platform/messages.ts';
import { IconAction } from '#ui/IconAction.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { articleTitle } from './texts.ts';

/** The card of an article that was added to a list, with the button that takes it off again. */
export function ArticleGridCard({
  article,
  onRemove,
  children,
}: {
  article: Article | undefined;
  onRemove: () => void;
  children: ReactNode;
}) {
  const t = useT();
  return (
    <SectionCard
      title={article ? articleTitle(article) : t('common.article')}
      actions={<IconAction label={t('common.delete')} icon={DeleteOutlinedIcon} onClick={onRemove} />}
    >
      {children}
    </SectionCard>
  );
}
