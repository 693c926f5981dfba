/*
 * Edits the materials of a bill of materials: each line has a quantity per pair, a wastage and
 * groups of sizes that depart from it. The lines live with the parent, and no component here keeps
 * a copy. An edit climbs as a patch from a group to its line, then to the card, which hands the
 * parent a whole new array. Lines and groups have no id, so their position in the array says which
 * one an edit or a removal is for.
 */
import type { MaterialUnit } from '@mirvo/domain/production.ts';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import { useT } from '#platform/messages.ts';
import { colourLabel, sizeLabel } from '#topics/footwear/labels.ts';
import { AddButton } from '#ui/AddButton.tsx';
import { Hint } from '#ui/Hint.tsx';
import { toOptions } from '#ui/options.ts';
import { PercentField } from '#ui/PercentField.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { THEME_COLOURS } from '#ui/theme.ts';
import { ToggleChips } from '#ui/ToggleChips.tsx';
import { FieldRow, MilliQtyField } from '../kit/fields.tsx';
import { MaterialPicker, useMaterial } from '../kit/pickers.tsx';
import { type GroupDraft, type LineDraft, NEW_GROUP, NEW_LINE } from './bomDraft.ts';

interface Editing {
  /** The article's. */
  sizes: string[];
  disabled: boolean;
}

/**
 * The size list and the disabled flag are gathered into editing and passed on to each line
 * untouched. Every change builds a new array with the native copying methods, so the lines prop is
 * never altered. That matters because added lines are the shared NEW_LINE object itself, and
 * changing it in place would alter every line added later.
 */
export function BomLinesCard({
  lines,
  onChange,
  ...editing
}: Editing & { lines: LineDraft[]; onChange: (lines: LineDraft[]) => void }) {
  const t = useT();
  return (
    <SectionCard title={t('production.bom.materials')}>
      <Stack spacing={1.5}>
        {lines.length === 0 && <Hint>{t('production.bom.noLines')}</Hint>}
        {lines.map((line, index) => (
          <BomLineFields
            key={index}
            {...editing}
            line={line}
            taken={lines.map((one) => one.materialId)}
            onChange={(patch) => onChange(lines.with(index, { ...line, ...patch }))}
            onRemove={() => onChange(lines.toSpliced(index, 1))}
          />
        ))}
        {!editing.disabled && (
          <AddButton
            variant="outlined"
            label={t('production.bom.addMaterial')}
            onClick={() => onChange([...lines, NEW_LINE])}
            sx={{ alignSelf: 'start' }}
          />
        )}
        <Hint>{t('production.bom.sizeGroupHelp')}</Hint>
      </Stack>
    </SectionCard>
  );
}

interface LineProps extends Editing {
  line: LineDraft;
  /**
   * The materials of all lines, this one's own included, with null for a line that has none chosen
   * yet. The material picker gets it as the list to exclude.
   */
  taken: (string | null)[];
  /**
   * Takes only the fields that changed. The card lays them over the line as last rendered, so {
   * qtyMilli: 1500 } leaves material, wastage and groups as they were.
   */
  onChange: (patch: Partial<LineDraft>) => void;
  onRemove: () => void;
}

function BomLineFields({ line, taken, onChange, onRemove, sizes, disabled }: LineProps) {
  const t = useT();
  const { overrides } = line;
  // Undefined while no material is chosen or found, so the quantity field and the groups below
  // must cope without a unit.
  const unit = useMaterial(line.materialId)?.unit;
  return (
    <Stack spacing={1.5} sx={{ p: 1.5, pt: 2, border: 1, borderColor: 'divider', borderRadius: 1 }}>
      <FieldRow onRemove={!disabled && onRemove}>
        <MaterialPicker
          disabled={disabled}
          exclude={taken}
          value={line.materialId}
          onChange={(material) => onChange({ materialId: material?.id ?? null })}
        />
        <MilliQtyField
          label={t('production.bom.perPairQty')}
          unit={unit}
          disabled={disabled}
          value={line.qtyMilli}
          onChange={(qtyMilli) => onChange({ qtyMilli })}
        />
        <PercentField
          label={t('production.bom.wastage')}
          disabled={disabled}
          value={line.wastageBp}
          onChange={(wastageBp) => onChange({ wastageBp })}
        />
      </FieldRow>
      {overrides.map((group, index) => (
        <BomOverrideGroup
          key={index}
          group={group}
          lineUnit={unit}
          sizes={sizes}
          disabled={disabled}
          onChange={(patch) => onChange({ overrides: overrides.with(index, { ...group, ...patch }) })}
          onRemove={() => onChange({ overrides: overrides.toSpliced(index, 1) })}
        />
      ))}
      {!disabled && (
        <AddButton
          size="small"
          label={t('production.bom.addSizeGroup')}
          onClick={() => onChange({ overrides: [...overrides, NEW_GROUP] })}
          sx={{ alignSelf: 'start' }}
        />
      )}
    </Stack>
  );
}

interface GroupProps extends Editing {
  group: GroupDraft;
  /**
   * The unit of the line's own material, for groups that name no other material.
   */
  lineUnit: MaterialUnit | undefined;
  onChange: (patch: Partial<GroupDraft>) => void;
  onRemove: () => void;
}

/**
 * Sizes, quantity and material can be edited here, but colours are only shown as a hint. Patches
 * from this component leave colours out, so the merge in the line keeps those the group came with.
 */
function BomOverrideGroup({ group, lineUnit, onChange, onRemove, sizes, disabled }: GroupProps) {
  const t = useT();
  const title = t('production.bom.sizeGroup');
  // A group may swap the material, and its quantity is then counted in that material's unit. A
  // group that changes only the quantity has no material, so the lookup gives nothing and the
  // line's unit applies.
  const unit = useMaterial(group.materialId)?.unit ?? lineUnit;
  return (
    <Stack
      role="group"
      aria-label={title}
      spacing={1.5}
      sx={{ p: 1.5, borderRadius: 1, bgcolor: THEME_COLOURS.tableHead }}
    >
      <FieldRow onRemove={!disabled && onRemove}>
        <Typography variant="body2" sx={{ flex: 1, fontWeight: 700 }}>
          {title}
        </Typography>
      </FieldRow>
      <ToggleChips
        options={toOptions(sizes, sizeLabel)}
        disabled={disabled}
        value={group.sizes}
        onChange={(chosen) => onChange({ sizes: chosen })}
      />
      {group.colours.length > 0 && (
        <Hint>{t('production.bom.onlyColours', { colours: group.colours.map(colourLabel).join(', ') })}</Hint>
      )}
      <FieldRow>
        <MilliQtyField
          label={t('production.bom.perPairQty')}
          unit={unit}
          disabled={disabled}
          value={group.qtyMilli}
          onChange={(qtyMilli) => onChange({ qtyMilli })}
        />
        <MaterialPicker
          label={t('production.bom.otherMaterial')}
          disabled={disabled}
          value={group.materialId}
          onChange={(material) => onChange({ materialId: material?.id ?? null })}
        />
      </FieldRow>
    </Stack>
  );
}
