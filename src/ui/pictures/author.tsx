import { shownText } from '../texts/kept-text';
import { HeadPicture } from './head-picture';

/** Who has written a review or a comment. */
export interface Authored {
  user_name: string;
  user_head: string;
  /** 0 when he shows who he is. */
  is_anonymous: number;
}

/** The picture and the name of whoever has written something. Of an anonymous author neither is shown, even when known. */
export function Author({ of: { user_name, user_head, is_anonymous }, size }: { of: Authored; size: number }) {
  const isNamed = Number(is_anonymous) === 0;
  return (
    <>
      <HeadPicture src={isNamed ? user_head : ''} size={size} />
      <b>{isNamed ? shownText(user_name) : '匿名用户'}</b>
    </>
  );
}
