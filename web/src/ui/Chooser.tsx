import { styled } from '@mui/material/styles';
import { type ComponentProps, type ComponentType, useRef } from 'react';
import { IconAction } from './IconAction.tsx';

const Input = styled('input')({
  position: 'absolute',
  inset: 0,
  width: '100%',
  height: '100%',
  opacity: 0,
  pointerEvents: 'none',
  '@media (pointer: coarse)': { pointerEvents: 'auto' },
  '&::-webkit-calendar-picker-indicator': { position: 'absolute', inset: 0, width: 'auto', height: 'auto' },
});

interface Props extends ComponentProps<typeof Input> {
  type: 'date' | 'time';
  label: string;
  icon: ComponentType;
  onOpen: () => void;
}

/**
 * At the end of a field, the browser's own field for a date or a time, of which only the chooser is used: on a computer from
 * the button, and on a phone, where it lies over the whole field, from a tap. Typed in, it would ask for the month first
 * wherever the browser is American, and lose what is typed past a part of it.
 */
export function Chooser({ label, icon, onOpen, ...input }: Props) {
  const chooser = useRef<HTMLInputElement>(null);
  return (
    <>
      <IconAction
        label={label}
        icon={icon}
        sx={{ mx: -1, p: 0.5, '& svg': { fontSize: 20 } }}
        tabIndex={-1}
        disabled={input.disabled}
        onClick={() => {
          onOpen();
          chooser.current?.showPicker();
        }}
      />
      <Input ref={chooser} aria-hidden tabIndex={-1} {...input} />
    </>
  );
}
