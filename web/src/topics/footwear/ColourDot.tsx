const WHEEL = 'conic-gradient(#C62828 0 25%, #F2C200 0 50%, #2E7D32 0 75%, #2F6FD0 0)';

interface Props {
  hex?: string | null;
  size?: number;
  /** Set by a chip that uses the dot as its icon. */
  className?: string;
}

/** A colour's swatch; a wheel of four colours when it has no shade. */
export function ColourDot({ hex, size = 14, className }: Props) {
  return (
    <span
      aria-hidden
      className={className}
      style={{
        display: 'inline-block',
        flexShrink: 0,
        boxSizing: 'border-box',
        width: size,
        height: size,
        verticalAlign: 'middle',
        borderRadius: '50%',
        border: '1px solid rgba(255, 255, 255, 0.75)',
        boxShadow: '0 0 0 1px rgba(0, 0, 0, 0.3)',
        backgroundColor: hex || undefined,
        backgroundImage: hex ? undefined : WHEEL,
      }}
    />
  );
}
