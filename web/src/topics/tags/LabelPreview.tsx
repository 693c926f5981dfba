import { LABEL_SIZES, type LabelEntry, type LabelOptions } from '@mirvo/domain/labelModel.ts';
import Box from '@mui/material/Box';
import { useT } from '#platform/messages.ts';
import { stockLabelPreviewHtml } from './extendedLabels.ts';

/** One tag as it will print, the small sizes enlarged. */
export function LabelPreview({ entry, options }: { entry: LabelEntry; options: LabelOptions }) {
  const t = useT();
  const { w, h } = LABEL_SIZES[options.size];
  const zoom = w < 100 ? 1.35 : 1;
  const tag = stockLabelPreviewHtml(entry, options);
  return (
    <Box sx={{ overflowX: 'auto', textAlign: 'center', bgcolor: 'background.default', borderRadius: 1, p: 1 }}>
      <Box
        component="iframe"
        // A frame that changes its page adds a step to the browser's Back; a new frame does not.
        key={tag}
        sandbox=""
        tabIndex={-1}
        title={t('purchases.labels.preview')}
        srcDoc={tag}
        sx={{
          width: `${w}mm`,
          height: `${h}mm`,
          my: `${(h * (zoom - 1)) / 2}mm`,
          scale: String(zoom),
          border: 0,
          boxShadow: 1,
          verticalAlign: 'top',
        }}
      />
    </Box>
  );
}
