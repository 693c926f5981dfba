import { bookDate, signedPaise } from '@mirvo/domain/api/fields.ts';
import type { ImportMapping, ImportRowError } from '@mirvo/domain/api/imports.ts';
import { readDate } from '@mirvo/domain/dates.ts';
import { parseRupees } from '@mirvo/domain/money.ts';
import type { FieldKey } from './fields.ts';
import type { FileRow } from './files/readWorkbook.ts';
import type { Texts } from './words.ts';

export type RowProblem = keyof Texts['imports']['rowErrors'];
export type RowField = FieldKey | `size:${string}` | '';

/** A long number that Excel has shortened to 8.9E+12 is none. */
export const BARCODE = /^[A-Z0-9./_-]{3,40}$/;

/** Rupees as people and old software write them: "Rs. 1,299/-", "1299 Rs. only" or, below 0, "(1,299.00)". */
export function readRupees(text: string): number | undefined {
  const plain = text.replace(/(rs|inr)\.?|only|\/-/gi, '').replace(/^\((.+)\)$/, '-$1');
  // In "1.200,50" and "1200,50" the comma parts no thousands.
  const hasOtherComma = /,(?!\d\d,|\d{3}(?!\d))|\..*,/.test(plain);
  return hasOtherComma ? undefined : signedPaise.safeParse(parseRupees(plain)).data;
}

export const readBookDate = (text: string): string | undefined => bookDate.safeParse(readDate(text, 'back')).data;

/** One row of the file, read by field. A blank cell reads as null; so does a bad one, which is noted in `errors`. */
export class SheetRow {
  readonly number: number;
  readonly errors: ImportRowError[] = [];
  readonly #cells: readonly string[];
  readonly #mapping: ImportMapping;

  constructor({ row, cells }: FileRow, mapping: ImportMapping) {
    this.number = row;
    this.#cells = cells;
    this.#mapping = mapping;
  }

  get isSound(): boolean {
    return this.errors.length === 0;
  }

  /** "-" and "Nil" are how many lists write "none". */
  raw(field: RowField): string {
    const text = this.#cells[this.#mapping[field] ?? -1] ?? '';
    return /^([-–—]|nil)$/i.test(text) ? '' : text;
  }

  /** Only the first problem of a cell is told. */
  fail(field: RowField, code: RowProblem, details?: ImportRowError['details']): null {
    if (!this.errors.some((error) => error.field === field))
      this.errors.push({ row: this.number, field, code, value: this.raw(field).slice(0, 200), details });
    return null;
  }

  require(field: RowField): void {
    if (!this.raw(field)) this.fail(field, 'REQUIRED');
  }

  /** `parse` answers nothing for a text that it cannot read. */
  read<T>(field: RowField, problem: RowProblem, parse: (text: string) => T | undefined): T | null {
    const text = this.raw(field);
    return text ? (parse(text) ?? this.fail(field, problem)) : null;
  }

  text(field: RowField, maxLength: number): string | null {
    return this.read(field, 'OTHER', (text) => (text.length <= maxLength ? text : undefined));
  }

  /** In capitals. */
  code(field: RowField, problem: RowProblem, form: RegExp): string | null {
    return this.read(field, problem, (text) => form.exec(text.toUpperCase())?.[0]);
  }

  count(field: RowField, problem: RowProblem, max: number): number | null {
    return this.read(field, problem, (text) => {
      const digits = /^\d+(?=(\.0+)?( ?(pairs?|prs?|pcs|nos)\.?)?$)/i.exec(text.replaceAll(',', ''))?.[0];
      return digits && Number(digits) <= max ? Number(digits) : undefined;
    });
  }

  /** Paise. */
  money(field: RowField): number | null {
    const amount = this.read(field, 'NUMBER_INVALID', readRupees);
    return amount !== null && amount < 0 ? this.fail(field, 'AMOUNT_INVALID') : amount;
  }
}
