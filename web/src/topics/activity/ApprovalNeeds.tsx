import { useLanguage } from '#platform/messages.ts';
import { approvalLines } from './approvalSummary.ts';

interface Props {
  kind: string;
  details: Record<string, unknown>;
}

/** Each thing that an approval would grant, on a line of its own, so that none hides behind another. */
export function ApprovalNeeds({ kind, details }: Props) {
  useLanguage();
  return approvalLines(kind, details).map((line) => <div key={line}>{line}</div>);
}
