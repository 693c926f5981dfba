let fontRules = '';

function fontFacesOf(sheet: CSSStyleSheet): string[] {
  try {
    return Array.from(sheet.cssRules, (rule) => rule.cssText).filter((text) =>
      /^@font-face.*font-family:[^;]*noto sans/is.test(text),
    );
  } catch {
    // A style sheet of another origin keeps its rules to itself.
    return [];
  }
}

function withAbsoluteAddresses(rule: string, base: string): string {
  return rule.replace(
    /url\((["']?)(.*?)\1\)/g,
    (_match, _quote, address: string) => `url("${new URL(address, base).href}")`,
  );
}

/** A document is loaded apart from the page, so only absolute addresses reach the page's fonts for Indian scripts. */
function collectPrintFontRules(): string {
  fontRules ||= Array.from(document.styleSheets)
    .flatMap((sheet) => fontFacesOf(sheet).map((rule) => withAbsoluteAddresses(rule, sheet.href ?? location.href)))
    .join('\n');
  return fontRules;
}

export function withPrintFonts(html: string): string {
  const rules = collectPrintFontRules();
  return rules ? html.replace(/<head>/i, (head) => `${head}<style>${rules}</style>`) : html;
}
