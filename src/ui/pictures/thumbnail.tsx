import './thumbnail.css';
import { Picture } from './picture';

/** The small square picture beside the text of a row: goods, a shop. `size` is in pixels of a screen 375 wide. */
export const Thumbnail = ({ size, ...picture }: { src: string; size: number; isUrgent?: boolean }) => (
  <Picture
    {...picture}
    width={size}
    height={size}
    class="thumbnail"
    style={{ width: `${size / 100}rem`, height: `${size / 100}rem` }}
  />
);
