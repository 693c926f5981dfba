import { todayIst } from '@mirvo/domain/dates.ts';
import { z, type ZodType } from 'zod';

type Shape = z.core.JSONSchema._JSONSchema;

function textFor({ pattern = '', minLength = 0, maxLength = Infinity }: z.core.JSONSchema.JSONSchema, id: string) {
  const texts = [id, todayIst(), todayIst().slice(0, 7), '9847012345', '1234', '32', 'A'];
  return texts.find((text) => text.length >= minLength && text.length <= maxLength && new RegExp(pattern).test(text));
}

function valueFor(shape: Shape | Shape[] | undefined, id: string): unknown {
  if (typeof shape !== 'object' || Array.isArray(shape)) return null;
  const choices = shape.anyOf ?? shape.oneOf;
  if (choices) return valueFor(choices[0], id);
  if (shape.enum || 'const' in shape) return shape.enum?.[0] ?? shape.const;
  switch (shape.type) {
    case 'object':
      return Object.fromEntries((shape.required ?? []).map((name) => [name, valueFor(shape.properties?.[name], id)]));
    case 'array':
      return Array.from({ length: shape.minItems ?? 0 }, () => valueFor(shape.items, id));
    case 'string':
      return textFor(shape, id);
    case 'boolean':
      return true;
    default:
      return Math.max(shape.minimum ?? 1, 1);
  }
}

/** The least that a request's schema asks for, with `id` wherever a text may be one. A refinement may still refuse it. */
export function exampleOf(schema: ZodType | undefined, id: string): object {
  return Object(schema && valueFor(z.toJSONSchema(schema, { io: 'input', unrepresentable: 'any' }), id));
}
