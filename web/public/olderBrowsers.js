// What the page uses and older browsers lack: Chrome 109, the last one for Windows 7 and 8, and the Safari of iPhones
// that stay with iOS 16. Only they load this, before the page's own script. Of the language, `lib` in tsconfig.json lists
// the same, so the compiler refuses what is newer.

function add(to, methods) {
  for (const [name, value] of Object.entries(methods))
    if (!(name in to)) Object.defineProperty(to, name, { value, configurable: true, writable: true });
}

add(Array.prototype, {
  toReversed() {
    return [...this].reverse();
  },
  toSorted(compare) {
    return [...this].sort(compare);
  },
  toSpliced(...given) {
    const copy = [...this];
    copy.splice(...given);
    return copy;
  },
  with(index, item) {
    return this.toSpliced(index, 1, item);
  },
});

add(String.prototype, {
  toWellFormed() {
    return this.replace(/\p{Surrogate}/gu, '\uFFFD');
  },
});

add(Map, {
  groupBy(items, keyOf) {
    const groups = new Map();
    let index = 0;
    for (const item of items) {
      const key = keyOf(item, index++);
      if (groups.has(key)) groups.get(key).push(item);
      else groups.set(key, [item]);
    }
    return groups;
  },
});

add(Promise, {
  withResolvers() {
    const made = {};
    made.promise = new Promise((resolve, reject) => Object.assign(made, { resolve, reject }));
    return made;
  },
});

add(Element.prototype, {
  checkVisibility({ checkVisibilityCSS = false } = {}) {
    return this.getClientRects().length > 0 && (!checkVisibilityCSS || getComputedStyle(this).visibility === 'visible');
  },
});
