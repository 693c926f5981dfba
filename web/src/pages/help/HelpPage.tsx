/*
 * Lays out the help page: a setup card for staff who may edit settings, the how-to topics, any
 * videos, and a way to reach support. The topics come from HELP_TOPICS, cut down to the shop's
 * business lines, and each is drawn by TopicPanel. Whether SUPPORT_NUMBER holds a digit decides
 * both if the WhatsApp buttons appear and which support text is shown, so the page does not offer
 * a chat without a number.
 */
import { whatsAppChatLink } from '@mirvo/domain/whatsApp.ts';
import ChevronRightIcon from '@mui/icons-material/ChevronRight';
import PlayCircleOutlinedIcon from '@mui/icons-material/PlayCircleOutlined';
import RocketLaunchOutlinedIcon from '@mui/icons-material/RocketLaunchOutlined';
import WhatsAppIcon from '@mui/icons-material/WhatsApp';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Card from '@mui/material/Card';
import CardActionArea from '@mui/material/CardActionArea';
import Typography from '@mui/material/Typography';
import { openLinkOrNavigate } from '#platform/links.ts';
import { useLanguage, useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { useSession } from '#platform/session.ts';
import { useShopLineFilter } from '#platform/shop.ts';
import { Hint } from '#ui/Hint.tsx';
import { IconTile } from '#ui/IconTile.tsx';
import { ListRow } from '#ui/ListRow.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { HELP_TOPICS } from './helpTopics.ts';
import { HELP_VIDEOS, type HelpVideo, SUPPORT_NUMBER } from './support.ts';
import { TopicPanel } from './TopicPanel.tsx';

/**
 * Worked out once when the module loads, as the number is a constant. One digit is enough to
 * count, so a placeholder such as a dash still means no number.
 */
const hasSupportNumber = /\d/.test(SUPPORT_NUMBER);
const VIDEO_GRID = {
  display: 'grid',
  gap: 1.5,
  gridTemplateColumns: { xs: '1fr', sm: 'repeat(2, 1fr)', md: 'repeat(3, 1fr)' },
};

/**
 * The video section is left out whole when the list is empty, while the support section stays and
 * changes its text instead.
 */
export function HelpPage() {
  const t = useT();
  const { can } = useCurrentStaffRights();
  // The hook runs once per render and returns the test that `filter` applies to each topic. Rights
  // play no part here: a topic stays readable for staff who may not open its screen.
  const topics = HELP_TOPICS.filter(useShopLineFilter());
  return (
    <Box sx={{ maxWidth: 960, mx: 'auto' }}>
      <PageHeader
        title={t('help.title')}
        subtitle={t('help.subtitle')}
        actions={hasSupportNumber && <SupportButton variant="contained" />}
      />
      {can('settings', 'edit') && (
        <Card sx={{ mb: 3, borderColor: 'secondary.main' }}>
          <ListRow
            to="/setup"
            leading={<IconTile icon={RocketLaunchOutlinedIcon} size={44} />}
            title={t('help.setupCard.title')}
            sub={t('help.setupCard.sub')}
            right={<ChevronRightIcon color="action" sx={{ display: 'block' }} />}
          />
        </Card>
      )}
      <Typography component="h2" sx={{ fontWeight: 700, mb: 1 }}>
        {t('help.howTo')}
      </Typography>
      <Card sx={{ mb: 2 }}>
        {topics.map((topic) => (
          <TopicPanel key={topic.key} topic={topic} />
        ))}
      </Card>
      {HELP_VIDEOS.length > 0 && (
        <SectionCard title={t('help.videos.title')}>
          <Box sx={VIDEO_GRID}>
            {HELP_VIDEOS.map((video) => (
              <VideoCard key={video.url} video={video} />
            ))}
          </Box>
        </SectionCard>
      )}
      <SectionCard title={t('help.support.title')} actions={hasSupportNumber && <SupportButton variant="outlined" />}>
        <Hint>{t(hasSupportNumber ? 'help.support.sub' : 'help.support.subNoNumber')}</Hint>
      </SectionCard>
    </Box>
  );
}

/**
 * Render this only when `hasSupportNumber` holds, because the link is built from the number
 * without a further check.
 */
function SupportButton({ variant }: { variant: 'contained' | 'outlined' }) {
  const t = useT();
  const shop = useSession((session) => session.shop);
  // The chat opens with a message that carries the shop's name and code, so support can tell who
  // is asking. Both are undefined while the session has no shop.
  const link = whatsAppChatLink(SUPPORT_NUMBER, t('help.support.message', { shop: shop?.name, code: shop?.code }));
  return (
    <Button variant={variant} color="success" startIcon={<WhatsAppIcon />} onClick={() => openLinkOrNavigate(link)}>
      {t('help.support.button')}
    </Button>
  );
}

/**
 * The address also serves as the React key in HelpPage, so two videos must not share one.
 */
function VideoCard({ video: { url, title, minutes } }: { video: HelpVideo }) {
  const t = useT();
  const language = useLanguage();
  return (
    <Card>
      <CardActionArea onClick={() => openLinkOrNavigate(url)} sx={{ height: '100%' }}>
        <ListRow
          leading={<IconTile icon={PlayCircleOutlinedIcon} />}
          title={title[language] ?? title.en}
          sub={minutes ? t('help.videos.minutes', { count: minutes }) : undefined}
        />
      </CardActionArea>
    </Card>
  );
}
