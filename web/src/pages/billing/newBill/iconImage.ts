const SHAPES = {
  less: 'M19 13H5v-2h14z',
  more: 'M19 13h-6v6h-2v-6H5v-2h6V5h2v6h6z',
  remove: 'M16 9v10H8V9zm-1.5-6h-5l-1 1H5v2h14V4h-3.5zM18 7H6v12c0 1.1.9 2 2 2h8c1.1 0 2-.9 2-2z',
  offer:
    'm21.41 11.58-9-9C12.05 2.22 11.55 2 11 2H4c-1.1 0-2 .9-2 2v7c0 .55.22 1.05.59 1.42l9 9c.36.36.86.58 1.41.58s1.05-.22 1.41-.59l7-7c.37-.36.59-.86.59-1.41s-.23-1.06-.59-1.42M13 20.01 4 11V4h7v-.01l9 9zM5 6.5a1.5 1.5 0 1 0 3 0 1.5 1.5 0 1 0-3 0',
  salesman:
    'M12 6c1.1 0 2 .9 2 2s-.9 2-2 2-2-.9-2-2 .9-2 2-2m0 10c2.7 0 5.8 1.29 6 2H6c.23-.72 3.31-2 6-2m0-12C9.79 4 8 5.79 8 8s1.79 4 4 4 4-1.79 4-4-1.79-4-4-4m0 10c-2.67 0-8 1.34-8 4v2h16v-2c0-2.66-5.33-4-8-4',
};

function imageOf(name: keyof typeof SHAPES, colour: string): string {
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 24 24"><path fill="${colour}" d="${SHAPES[name]}"/></svg>`;
  return `url("data:image/svg+xml,${encodeURIComponent(svg)}")`;
}

/**
 * The style that shows one of the kit's icons as a background. Chromium paints each `svg` element of a list anew
 * whenever the list grows, which on a long bill took longer than all else that a scan does.
 */
export function iconImage(name: keyof typeof SHAPES, colour: string) {
  return {
    backgroundImage: imageOf(name, colour),
    backgroundRepeat: 'no-repeat',
    // A contrast theme of Windows blackens the page, but leaves images as they are.
    '@media (forced-colors: active) and (prefers-color-scheme: dark)': { backgroundImage: imageOf(name, 'white') },
  };
}
