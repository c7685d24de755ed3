import type { HTMLAttributes } from 'react';
import type { ThemeVariable } from '../theme';

export interface IconProps
  extends Omit<HTMLAttributes<HTMLDivElement>, 'color' | 'children' | 'dangerouslySetInnerHTML'> {
  /** Pixels or a CSS length. Without a size the icon fills the element around it. */
  width?: number | string;
  height?: number | string;
  /** Shows the pointing hand as the mouse pointer. True by default. */
  isPointer?: boolean;
  color?: ThemeVariable;
}

interface Drawing {
  /** Width and height in the drawing's own units. */
  box: [number, number];
  /** Paths by their line width. */
  lines: Record<number, string>;
  filled?: string;
}

function InlineSvgIcon({ drawing, ...props }: IconProps & { drawing: Drawing }) {
  const { width = '100%', height = '100%', isPointer = true, color, style, ...others } = props;
  const paint = color && `var(${color})`;
  return (
    <div {...others} style={{ width, height, ...(isPointer && { cursor: 'pointer' }), ...style }}>
      <svg viewBox={`0 0 ${drawing.box.join(' ')}`} width="100%" height="100%" display="block" aria-hidden="true">
        <g stroke="none" fill="none" fillRule="evenodd" strokeLinecap="round" strokeLinejoin="round">
          {Object.entries(drawing.lines).map(([weight, path]) => (
            <path key={weight} d={path} style={{ stroke: paint }} strokeWidth={weight} />
          ))}
          {drawing.filled && <path d={drawing.filled} style={{ fill: paint }} />}
        </g>
      </svg>
    </div>
  );
}

/** Makes an icon of one colour from its drawing in a box of `size` units. */
export function icon(size: number, lines: Drawing['lines'], filled?: string, boxHeight = size) {
  const drawing: Drawing = { box: [size, boxHeight], lines, filled };
  return (props: IconProps) => <InlineSvgIcon {...props} drawing={drawing} />;
}
