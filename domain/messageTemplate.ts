export const MESSAGE_TEMPLATE_KINDS = [
  'BILL',
  'ESTIMATE',
  'RECEIPT',
  'UDHAAR_DUE',
  'ORDER_READY',
  'REPAIR_READY',
  'SIZE_BACK',
  'KIDS_SIZE_CHECK',
  'EXCHANGE_DONE',
  'CLAIM_UPDATE',
  'NEW_ARRIVAL',
  'PARTY_STATEMENT',
  'ORDER_DISPATCHED',
  'BIRTHDAY',
  'FESTIVAL',
  'DAY_CLOSE',
] as const;
export type MessageTemplateKind = (typeof MESSAGE_TEMPLATE_KINDS)[number];

const PLACEHOLDER = /\{(\w+)\}/g;
const OPTIONAL_PART_OR_PLACEHOLDER = /\[\[([\s\S]*?)\]\]|( ?)\{(\w+)\}/g;

export function placeholdersOf(template: string): string[] {
  return [...new Set(Array.from(template.matchAll(PLACEHOLDER), (match) => match[1] ?? ''))];
}

type Values = Readonly<Record<string, string | undefined>>;

/**
 * Fills `{name}` placeholders; a `[[part]]` shows only when every placeholder inside it has a value. One outside such a
 * part says what `otherwise` has for it.
 */
export function renderMessageTemplate(template: string, values: Values, otherwise: Values = {}): string {
  const valueOf = (name: string, from = values) => (Object.hasOwn(from, name) ? (from[name] ?? '') : '');
  // One pass, so that braces inside a value are never read as a placeholder.
  return template
    .replace(OPTIONAL_PART_OR_PLACEHOLDER, (_match, part: string | undefined, blank: string, name: string) => {
      const value = valueOf(name) || valueOf(name, otherwise);
      if (part === undefined) return value && blank + value;
      return placeholdersOf(part).every((key) => valueOf(key))
        ? part.replace(PLACEHOLDER, (_inner, key: string) => valueOf(key))
        : '';
    })
    .replace(/[ \t]{2,}/g, ' ')
    .trim();
}

export const TEMPLATE_PLACEHOLDERS = [
  'name',
  'shop',
  'number',
  'amount',
  'balance',
  'dueDate',
  'item',
  'size',
  'child',
  'months',
  'creditNote',
  'status',
  'brand',
  'message',
  'offer',
  'overdue',
  'asOn',
  'cartons',
  'pairs',
  'transporter',
  'lrNo',
  'date',
  'sales',
  'bills',
  'cash',
  'link',
] as const;
export type TemplatePlaceholder = (typeof TEMPLATE_PLACEHOLDERS)[number];

export const TEMPLATE_MAX_LENGTH = 1000;
