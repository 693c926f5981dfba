/*
 * Shows one pair as a small chip: a colour dot, the article number and colour where given, then
 * the size in bold.
 */
import Chip from '@mui/material/Chip';
import { useLanguage } from '#platform/messages.ts';
import { joinParts } from '#ui/format.ts';
import { TABULAR } from '#ui/theme.ts';
import { ColourDot } from './ColourDot.tsx';
import { colourLabel, sizeLabel } from './labels.ts';

interface Props {
  articleNo?: string | null;
  colour?: string | null;
  size: string;
  hex?: string | null;
  onDelete?: () => void;
  onClick?: () => void;
}

const CHIP = {
  ...TABULAR,
  maxWidth: '100%',
  bgcolor: 'background.paper',
  '& .MuiChip-icon': { ml: '7px', mr: '-2px' },
};

export function PairChip({ articleNo, colour, size, hex, onDelete, onClick }: Props) {
  // The result is dropped: the labels come from plain calls, so this hook is what ties the chip to
  // the language.
  useLanguage();
  // An empty lead drops the separator too.
  const lead = joinParts(articleNo, colourLabel(colour));
  return (
    <Chip
      size="small"
      variant="outlined"
      icon={<ColourDot hex={hex} size={12} />}
      label={
        <>
          {lead && `${lead} · `}
          <b>{sizeLabel(size)}</b>
        </>
      }
      onDelete={onDelete}
      onClick={onClick}
      sx={CHIP}
    />
  );
}
