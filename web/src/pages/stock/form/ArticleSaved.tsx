import type { ArticleSaveResult } from '@mirvo/domain/api/articles.ts';
import CheckCircleIcon from '@mui/icons-material/CheckCircle';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Card from '@mui/material/Card';
import Typography from '@mui/material/Typography';
import { Link } from 'react-router';
import { useT } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { articleLink, labelsLinkForArticle } from '#topics/footwear/articles.ts';
import { joinParts } from '#ui/format.ts';
import { useMaySetStock } from '../rights.ts';

export function ArticleSaved({ article, variants, onAnother }: ArticleSaveResult & { onAnother: () => void }) {
  const t = useT();
  const maySetStock = useMaySetStock();
  return (
    <Card sx={{ px: 2, py: 4, textAlign: 'center', overflowWrap: 'anywhere' }}>
      <CheckCircleIcon color="success" sx={{ fontSize: 64 }} />
      <Typography variant="h6" component="h2">
        {joinParts(article.articleNo, article.name)}
      </Typography>
      <Typography role="status" color="textSecondary">
        {t('stock.wizard.saved', { count: variants.length })}
      </Typography>
      <Box
        sx={{
          display: 'flex',
          flexDirection: { xs: 'column', sm: 'row' },
          flexWrap: 'wrap',
          justifyContent: 'center',
          gap: 1,
          mt: 3,
        }}
      >
        {maySetStock && (
          <Button variant="contained" component={Link} replace to={path`/stock/opening?article=${article.id}`}>
            {t('stock.wizard.enterOpening')}
          </Button>
        )}
        <Button variant="outlined" component={Link} to={labelsLinkForArticle(article.id)}>
          {t('stock.printLabels')}
        </Button>
        <Button variant="outlined" component={Link} replace to={articleLink(article.id)}>
          {t('stock.wizard.openArticle')}
        </Button>
        <Button onClick={onAnother}>{t('stock.wizard.addAnother')}</Button>
      </Box>
    </Card>
  );
}
