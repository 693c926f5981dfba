/*
 * Draws one price field per size and hands every edit back as a whole new record in paise, which
 * the parent holds. A size without an entry shows `mrp` as its placeholder, in rupees.
 */
import { namedSize } from '#topics/footwear/labels.ts';
import { FieldGrid } from '#ui/FieldGrid.tsx';
import { RupeeField } from '#ui/RupeeField.tsx';

interface Props {
  sizes: readonly string[];
  /** What an empty field stands for. */
  mrp: number | null;
  value: Record<string, number>;
  onChange: (sizeMrp: Record<string, number>) => void;
}

export function SizeMrpFields({ sizes, mrp, value, onChange }: Props) {
  function setSize(size: string, paise: number | null) {
    const { [size]: _, ...others } = value;
    // Null and 0 both remove the key: clearing size 7 in { 7: 99900 } gives {}.
    onChange(paise ? { ...others, [size]: paise } : others);
  }

  return (
    <FieldGrid columns={6} minWidth={120} sizes>
      {sizes.map((size) => (
        <RupeeField
          key={size}
          label={namedSize(size)}
          placeholder={mrp ? String(mrp / 100) : undefined}
          value={value[size]}
          onChange={(paise) => setSize(size, paise)}
        />
      ))}
    </FieldGrid>
  );
}
