import './head-picture.css';
import { assetFolder, get_imageView, return_newsrc } from 'shell';

interface Props {
  src?: string | null;
  size: number;
  /** Where it is known: 2 a woman. */
  sex?: number | string | null;
}

/** The round picture of a person. Who has none, or one that is gone, gets the usual one. */
export function HeadPicture({ src, size, sex }: Props) {
  const usual = `${assetFolder}${Number(sex) === 2 ? 'head-woman' : 'head'}.svg`;
  return (
    <img
      class="head-picture"
      src={src ? get_imageView(return_newsrc(src), 1, size, size) : usual}
      alt=""
      loading="lazy"
      width={size}
      height={size}
      style={{ width: `${size / 100}rem` }}
      onError={({ currentTarget: picture }) => {
        if (picture.src !== usual) picture.src = usual;
      }}
    />
  );
}
