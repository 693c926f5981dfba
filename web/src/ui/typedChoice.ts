import { comparable, undotted } from '@mirvo/domain/text.ts';
import {
  Children,
  type InputEvent,
  isValidElement,
  type KeyboardEvent,
  type PropsWithChildren,
  type ReactNode,
  useRef,
} from 'react';
import { flushSync } from 'react-dom';
import type { Option } from './options.ts';

/** After a longer pause, another name begins. */
const SAME_NAME_MS = 1000;

const textOf = (label: ReactNode): string =>
  Children.toArray(label)
    .map((part) =>
      typeof part === 'string' ? part : isValidElement<PropsWithChildren>(part) ? textOf(part.props.children) : '',
    )
    .join('');

/** Without the signs that many leave out: "tamilnadu". */
const bare = (name: string) => undotted(comparable(name)).replace(/[^\p{L}\p{M}\p{N}]/gu, '');

const begins = (name: string, start: string) => bare(name).startsWith(start);

function hasWord(name: string, start: string): boolean {
  const words = name.split(/(?<![\p{L}\p{M}])(?=\p{L})/u);
  return words.some((_, index) => begins(words.slice(index).join(''), start));
}

/** `chosen`: of "Madhya Pradesh", a later "pradesh" is that again, and not the first state that has the word. */
function choiceNamed<Value>(options: readonly Option<Value>[], chosen: Value, typed: string) {
  const text = bare(typed);
  const named = (fits: (name: string, text: string) => boolean) =>
    options.filter(({ label }) => {
      const name = textOf(label);
      return fits(name, text) || fits(name.replaceAll('&', 'and'), text);
    });
  const withWord = named(hasWord);
  return (
    named((name) => bare(name) === text)[0] ??
    named(begins)[0] ??
    withWord.find(({ value }) => value === chosen) ??
    withWord[0]
  );
}

/** One letter, pressed again and again, goes on to the next choice that it begins. */
function choiceAfter<Value>(options: readonly Option<Value>[], value: Value, letters: string) {
  const those = options.filter(({ label }) => begins(textOf(label), bare(letters.charAt(0))));
  return those[(those.findIndex((option) => option.value === value) + letters.length) % those.length];
}

/** A closed list takes the name of a choice, or a part of it, and nothing else. */
export function useTypedChoice<Value>(
  options: readonly Option<Value>[],
  value: Value,
  onChange: (value: Value) => void,
) {
  /** What has been typed of a name, and what was chosen before. */
  const name = useRef({ typed: '', at: -Infinity, before: value });

  /** Answers false if there is no use for that. */
  function take(text: string, tookMs = 0): boolean {
    const now = performance.now();
    const { typed, before } =
      now - tookMs - name.current.at < SAME_NAME_MS ? name.current : { typed: '', before: value };
    const isName = bare(typed + text) !== '';
    const whole = isName ? typed + text : '';
    name.current = { typed: whole, at: now, before };
    if (!isName) return false;

    const enabled = options.filter(({ disabled }) => !disabled);
    const choose = (chosen: Value) => {
      if (chosen !== value) flushSync(() => onChange(chosen));
    };
    const isRepeated = text && /^(.)\1*$/u.test(whole);
    const named = (isRepeated && choiceAfter(enabled, value, text)) || choiceNamed(enabled, before, whole);
    if (named) {
      choose(named.value);
      return true;
    }
    // Of "rent 1499" the head is chosen, and the figure refused.
    const letters = /^\P{Nd}+/u.exec(whole)?.[0];
    const choice = letters && choiceNamed(enabled, before, letters);
    choose(choice ? choice.value : before);
    return false;
  }

  return {
    onBlurCapture: () => {
      name.current.at = -Infinity;
    },
    onInput: (event: InputEvent) => {
      if (take(event.nativeEvent.data ?? '', event.nativeEvent.detail)) event.preventDefault();
    },
    onKeyDownCapture: (event: KeyboardEvent) => {
      const { key, ctrlKey, metaKey, altKey } = event;
      if (key === 'Backspace') {
        name.current.typed = name.current.typed.slice(0, -1);
        take('');
      }
      if (key.length !== 1 || ctrlKey || metaKey || altKey) return;
      if (take(key)) event.preventDefault();
      // The kit would choose another, or open the list at the space in a name.
      if (name.current.typed) event.stopPropagation();
    },
  };
}
