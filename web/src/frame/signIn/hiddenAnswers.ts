import { MutationObserver as AnswerObserver } from '@tanstack/react-query';
import { sessionStore } from '#platform/session.ts';

const { hasListeners } = AnswerObserver.prototype;

/** A page that the lock hides still takes the answer to what it has asked for. */
AnswerObserver.prototype.hasListeners = function isAwaited() {
  return sessionStore.getState().locked || hasListeners.call(this);
};
