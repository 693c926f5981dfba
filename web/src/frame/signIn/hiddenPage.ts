// What the page that the lock hides needs of the kits. No start needs it.

import { ModalManager } from '@mui/material/Modal';
import { MutationObserver as AnswerObserver } from '@tanstack/react-query';
import { sessionStore } from '#platform/session.ts';

const { hasListeners } = AnswerObserver.prototype;

/** A page that the lock hides still takes the answer to what it has asked for. */
AnswerObserver.prototype.hasListeners = function isAwaited() {
  return sessionStore.getState().locked || hasListeners.call(this);
};

const { add } = ModalManager.prototype;

/** The layers of a page that shows again come from the inside out. What opened last stays in front. */
ModalManager.prototype.add = function addInOrder(layer, container) {
  const isOver = ({ modalRef }: typeof layer) =>
    Boolean(modalRef && layer.modalRef?.compareDocumentPosition(modalRef) & Node.DOCUMENT_POSITION_FOLLOWING);
  const above: (typeof layer)[] = this['modals'].filter(isOver);
  for (const other of above) this.remove(other);
  const index = add.call(this, layer, container);
  for (const other of above) add.call(this, other, container);
  return index;
};
