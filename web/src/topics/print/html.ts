const CHARACTER_REFERENCES: Record<string, string> = {
  '&': '&amp;',
  '<': '&lt;',
  '>': '&gt;',
  '"': '&quot;',
  "'": '&#39;',
};

export function escapeHtml(value: string | number | null | undefined): string {
  return String(value ?? '').replace(/[&<>"']/g, (character) => CHARACTER_REFERENCES[character] ?? character);
}

/** Markup that is safe to place in a document. A class, so that no record from the wire can pass for one. */
class Html {
  readonly markup: string;

  constructor(markup: string) {
    this.markup = markup;
  }
}
export type { Html };

/** Whatever may stand in a template. Texts are escaped; `null`, `undefined` and `false` print nothing. */
export type Content = Html | string | number | null | undefined | false | readonly Content[];

function render(content: Content): string {
  if (content instanceof Html) return content.markup;
  if (content === false) return '';
  if (typeof content === 'object' && content !== null) return content.map(render).join('');
  return escapeHtml(content);
}

/** The template tag of every printed document: it escapes each value, so that no layout can forget to. */
export function html(strings: TemplateStringsArray, ...values: Content[]): Html {
  return new Html(strings.map((text, index) => text + render(values[index])).join(''));
}

/** Lets markup through as it is. Only for what the program itself drew or wrote: barcodes and style sheets. */
export function trustedHtml(markup: string): Html {
  return new Html(markup);
}

/** Whether the content prints nothing. The number 0 does print. */
export function isBlank(content: Content): boolean {
  return render(content) === '';
}

/** A block of the page, left out when it would be empty. */
export function block(className: string, content: Content): Content {
  return !isBlank(content) && html`<div class="${className}">${content}</div>`;
}

export function bold(content: Content): Content {
  return !isBlank(content) && html`<b>${content}</b>`;
}

/** The content after its prefix, or nothing at all when there is no content. */
export function prefixed(prefix: Content, content: Content): Content {
  return !isBlank(content) && [prefix, content];
}

/** "Label: value", or nothing at all when there is no value. */
export function labelled(label: Content, value: Content): Content {
  return prefixed([label, ': '], value);
}

export const LINE_BREAK = html`<br />`;

/** A typed text with its line breaks kept. */
export function multiline(text: string | null | undefined): Content {
  return text?.split(/\r?\n/).map((line, index) => [index > 0 && LINE_BREAK, line]);
}
