/*
 * Turns a stored bill of materials into the draft that the form edits, and the draft back into a
 * save request. In the draft an empty number is null, so that a field can be blank; the request
 * leaves such values out or sends 0.
 */
import type { BomEditorRecord, SaveBomRequest } from '@mirvo/domain/api/production/boms.ts';
import { blankToNull } from '#ui/typedText.ts';
import type { MaterialRow } from '../kit/MaterialRows.tsx';

export interface GroupDraft extends MaterialRow {
  sizes: string[];
  /** The editor cannot set these, and sends back those that a group came with. */
  colours: string[];
}

export interface LineDraft extends MaterialRow {
  wastageBp: number | null;
  overrides: GroupDraft[];
}

export interface BomDraft {
  lines: LineDraft[];
  /**
   * Keyed by stage code, in paise per pair of the rate.
   */
  labour: Record<string, number | null>;
  overhead: number | null;
  notes: string;
}

/**
 * Both constants are shared by all new rows, nested arrays included, so edits must replace them
 * and not push into them.
 */
export const NEW_GROUP: GroupDraft = { sizes: [], colours: [], materialId: null, qtyMilli: null };
export const NEW_LINE: LineDraft = { materialId: null, qtyMilli: null, wastageBp: null, overrides: [] };

export function bomDraft({ bom, stages }: BomEditorRecord): BomDraft {
  // A saved rate of 0 counts as a rate. With 0 saved and a stage default of 500 the draft shows 0;
  // the default fills in only when the bill has no rate for that stage.
  const ownRate = (code: string) => bom?.labour?.find(({ stage }) => stage === code)?.ratePaise;
  return {
    lines: (bom?.lines ?? []).map((line) => ({
      ...NEW_LINE,
      ...line,
      overrides: (line.overrides ?? []).map((group) => ({
        sizes: group.sizes ?? [],
        colours: group.colours ?? [],
        materialId: group.materialId ?? null,
        qtyMilli: group.qtyMilli ?? null,
      })),
    })),
    labour: Object.fromEntries(stages.map(({ code, ratePaise }) => [code, ownRate(code) ?? ratePaise ?? null])),
    overhead: bom?.overheadPaise ?? null,
    notes: bom?.notes ?? '',
  };
}

/**
 * A group must say whom it applies to and what it changes. A quantity of 0 counts as no change.
 */
const isCompleteGroup = ({ sizes, colours, materialId, qtyMilli }: GroupDraft) =>
  sizes.length + colours.length > 0 && Boolean(materialId || qtyMilli);

const groupRequest = ({ sizes, colours, materialId, qtyMilli }: GroupDraft) => ({
  sizes: sizes.length > 0 ? sizes : undefined,
  colours: colours.length > 0 ? colours : undefined,
  materialId: materialId ?? undefined,
  qtyMilli: qtyMilli ?? undefined,
});

/** Null while there is no line, or a line or a group is incomplete. */
export function bomRequest(draft: BomDraft, stages: BomEditorRecord['stages']): SaveBomRequest | null {
  const lines = draft.lines.flatMap(({ materialId, qtyMilli, wastageBp, overrides }) =>
    materialId && qtyMilli && overrides.every(isCompleteGroup)
      ? { materialId, qtyMilli, wastageBp: wastageBp ?? undefined, overrides: overrides.map(groupRequest) }
      : [],
  );
  // An incomplete line adds nothing to the list above, so a shorter list means that at least one
  // was dropped. Saving is then refused rather than losing that line silently.
  if (lines.length === 0 || lines.length < draft.lines.length) return null;
  return {
    lines,
    labour: stages.map(({ code }) => ({ stage: code, ratePaise: draft.labour[code] ?? 0 })),
    overheadPaise: draft.overhead ?? 0,
    notes: blankToNull(draft.notes),
  };
}
