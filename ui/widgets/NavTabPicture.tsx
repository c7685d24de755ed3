import { lookUp } from '../../shared/records';
import { circles, frame } from '../icons/shapes';
import { usePicture } from './usePicture';
import './NavTabPicture.css';

const corners = [
  [3.5, 3.5],
  [13.5, 3.5],
  [3.5, 13.5],
  [13.5, 13.5],
];

/** SVG paths for each tab: the outline, and the lines inside it. */
const drawings: Record<string, [outline: string, lines?: string]> = {
  'native://communicate': [
    'M4 4.5h16A1.5 1.5 0 0 1 21.5 6v9.5A1.5 1.5 0 0 1 20 17h-7l-4.5 3.5V17H4a1.5 1.5 0 0 1-1.5-1.5V6A1.5 1.5 0 0 1 4 4.5z',
    'M7 9h10M7 12.5h6',
  ],
  'native://contact': [`${circles(4, [12, 7.5])}M4 20.5a8 6.8 0 0 1 16 0z`],
  'native://application': [corners.map(([x = 0, y = 0]) => frame(x, y, 7, 7, 2)).join('')],
  'native://drive': ['M7 19a4.7 4.7 0 0 1-.6-9.36A6.1 6.1 0 0 1 18.1 11a4 4 0 0 1-.3 8z'],
  'native://favorites': ['M12 3.2l2.7 5.5 6 .9-4.3 4.2 1 6-5.4-2.8-5.4 2.8 1-6-4.3-4.2 6-.9z'],
};
/** Any other tab is a web page. */
const portal: [string, string] = [circles(9, [12, 12]), 'M3 12h18M12 3c-5 5-5 13 0 18M12 3c5 5 5 13 0 18'];

interface NavTabPictureProps {
  uri: string;
  isSelected?: boolean;
  /** Address of the server's picture for the tab. */
  src?: string;
}

/** A navigation tab's picture in the colour of the text around it. It fills the element around it. */
export function NavTabPicture({ uri, isSelected, src }: NavTabPictureProps) {
  const picture = usePicture(src);
  if (picture.src) return <img className="nav-tab-picture" alt="" draggable={false} {...picture} />;
  const [outline, lines] = lookUp(drawings, uri) ?? portal;
  return (
    <svg
      className={`nav-tab-picture ${isSelected ? 'nav-tab-picture-selected' : ''}`}
      viewBox="0 0 24 24"
      aria-hidden="true"
    >
      <path d={outline} />
      {lines && <path d={lines} fill="none" />}
    </svg>
  );
}
