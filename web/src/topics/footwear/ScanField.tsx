/*
 * Takes a code that is typed and sent with Enter, or one from the scan button, and hands it
 * trimmed to `onCode`. Both ways meet in `submit`.
 */
import { type KeyboardEvent, useState } from 'react';
import { useT } from '#platform/messages.ts';
import { CapitalsInput } from '#ui/CapitalsInput.tsx';
import { type FieldProps } from '#ui/TextInput.tsx';
import { CameraScanButton } from './CameraScanButton.tsx';

interface Props extends FieldProps {
  onCode: (code: string) => unknown;
  /** Also takes the codes that a gun types anywhere else on the page. */
  globalScan?: boolean;
}

export function ScanField({ onCode, globalScan = true, ...field }: Props) {
  const t = useT();
  const [text, setText] = useState('');
  // A count and not a flag, as a second code can come before the first is answered: 1, 2, then 1
  // while one still runs.
  const [lookUps, setLookUps] = useState(0);

  async function submit(code: string) {
    if (!code.trim()) return;
    setLookUps((count) => count + 1);
    try {
      await onCode(code.trim());
    } finally {
      // A failed look-up must be counted off too, or the field would stay marked as pending.
      setLookUps((count) => count - 1);
    }
  }

  function onKeyDown(event: KeyboardEvent) {
    if (event.key !== 'Enter') return;
    // A scan must not submit the form that the field stands in.
    event.preventDefault();
    // Emptied before the look-up, so the next code does not join this one. `text` still holds the
    // old code in this render.
    setText('');
    void submit(text);
  }

  return (
    <CapitalsInput
      label={t('scan.label')}
      placeholder={t('scan.placeholder')}
      code="find"
      {...field}
      data-awaits={lookUps > 0 ? 'LOOK_UP_PENDING' : undefined}
      unread={text.trim() !== ''}
      value={text}
      onChange={setText}
      htmlInput={{ onKeyDown }}
      end={<CameraScanButton onCode={submit} disabled={field.disabled} cameraOnly={!globalScan} />}
    />
  );
}
