/*
 * Lays out an article as a card for lists, and rows of small facts to go inside one. Most of the
 * card is a single link to the article's page, with the photo, title, figure and children in it.
 * The optional action is placed after the link, so pressing it does not open the article.
 */
import type { ArticleTitle } from '@mirvo/domain/api/stock.ts';
import Box from '@mui/material/Box';
import Card from '@mui/material/Card';
import CardActionArea from '@mui/material/CardActionArea';
import Typography from '@mui/material/Typography';
import { type ReactNode } from 'react';
import { Link } from 'react-router';
import { articleLink } from '#topics/footwear/articles.ts';
import { joinParts } from '#ui/format.ts';
import { Hint } from '#ui/Hint.tsx';
import { TABULAR } from '#ui/theme.ts';

interface Props {
  article: ArticleTitle;
  photo?: ReactNode;
  sub?: ReactNode;
  /**
   * Held to 45% of the width, so a long figure wraps instead of crowding out the title.
   */
  figure: ReactNode;
  /** A button under the card, outside its link. */
  action?: ReactNode;
  /**
   * Drawn inside the link, so it should hold no button or link of its own: HTML does not allow
   * them to be nested, and a press would open the article too.
   */
  children: ReactNode;
}

/** An article in a list; tapping it opens the article's page. */
export function ArticleCard({ article, photo, sub, figure, action, children }: Props) {
  // The link area grows to fill the column, so when cards in a row are stretched to one height
  // their actions line up at the bottom. The `minmax(0, 1fr)` column lets long words wrap instead
  // of widening the card.
  return (
    <Card component="article" sx={{ display: 'flex', flexDirection: 'column' }}>
      <CardActionArea
        component={Link}
        to={articleLink(article.articleId)}
        sx={{ display: 'flex', alignItems: 'flex-start', gap: 1.5, flexGrow: 1, p: 1.5 }}
      >
        {photo}
        <Box sx={{ display: 'grid', gridTemplateColumns: 'minmax(0, 1fr)', gap: 1, flex: 1 }}>
          <Box sx={{ display: 'flex', gap: 1.5, overflowWrap: 'anywhere' }}>
            <Box sx={{ flex: 1 }}>
              <Typography sx={{ fontWeight: 700, lineHeight: 1.35 }}>
                {joinParts(article.articleNo, article.name)}
              </Typography>
              <Hint>{sub}</Hint>
            </Box>
            <Typography
              component="div"
              sx={{ ...TABULAR, maxWidth: '45%', fontWeight: 700, lineHeight: 1.35, textAlign: 'right' }}
            >
              {figure}
            </Typography>
          </Box>
          {children}
        </Box>
      </CardActionArea>
      {action && <Box sx={{ px: 1, py: 0.5, borderTop: 1, borderColor: 'divider' }}>{action}</Box>}
    </Card>
  );
}

/** A row of chips and short facts inside a card. */
export function CardLine({ children }: { children: ReactNode }) {
  // Rendered as a div because body2 text is a paragraph by default, and a paragraph cannot contain
  // the div elements that chips are made of.
  return (
    <Typography
      component="div"
      variant="body2"
      sx={{ display: 'flex', flexWrap: 'wrap', alignItems: 'center', gap: 0.75 }}
    >
      {children}
    </Typography>
  );
}
