/** Always stands beside the product's or the shop's name, so it has no text of its own. */
export function AppIcon({ size }: { size: number }) {
  return <img src="./icon.svg" alt="" width={size} height={size} style={{ display: 'block', flexShrink: 0 }} />;
}
