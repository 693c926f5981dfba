import { relative, resolve, sep } from 'node:path';
import { importProblem } from './layers.ts';

interface ImportNode {
  source: { value?: unknown } | null;
  importKind?: string;
  exportKind?: string;
}

interface RuleContext {
  filename: string;
  report(problem: { node: ImportNode; message: string }): void;
}

const ROOT = resolve(import.meta.dirname, '..');

function create(context: RuleContext) {
  const file = relative(ROOT, context.filename).replaceAll(sep, '/');
  const check = (node: ImportNode) => {
    const source = node.source?.value;
    if (typeof source !== 'string') return;
    const message = importProblem(file, source, (node.importKind ?? node.exportKind) === 'type');
    if (message) context.report({ node, message });
  };
  return { ImportDeclaration: check, ImportExpression: check, ExportNamedDeclaration: check };
}

export default { meta: { name: 'mirvo' }, rules: { layers: { create } } };
