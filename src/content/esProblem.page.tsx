/*
 * Shows one of three screens, chosen by `classify` from the address: the search if it is empty,
 * the form for a new question if it is "2", and corrections for any other value. The start
 * function that belongs to the screen runs after it is shown. A guest gets the search, but only a
 * way to sign in instead of the two forms.
 */
import './red-header.css';
import {
  Nothing,
  offerWeChatShare,
  pageTitle,
  phoneUser,
  ready,
  replaceable,
  set_header,
  show,
  toLogin,
  withReferee,
} from 'shell';
import { inform } from '../ui/over/dialog';
import { EditScreen, NewScreen, startEdit, startNew } from './esProblem/edit';
import { SearchScreen, startSearch } from './esProblem/search';
import { classify, keyword, type } from './esProblem/state';

const title = classify ? '新增问题' : '新手百科';

ready(() => {
  pageTitle.value = title;
  set_header('esProblem', title);
  show(<Page />);
  // For a guest with a `classify`, neither form is started, so nothing is searched for screens he
  // does not see.
  if (!classify) startSearch();
  else if (!phoneUser.value) return;
  else if (classify === '2') startNew();
  else startEdit();
});

replaceable.setWeChatShare = () =>
  offerWeChatShare(
    () => {
      // The old query and hash are cut off and a new query is built, as `?keyword=abc&type=1`.
      // Encoding keeps an "&" in the keyword from starting another parameter. With a `classify`,
      // the keyword appears in the title but not in the link.
      const text = keyword.value;
      const search = `keyword=${encodeURIComponent(text)}&type=${type.value}`;
      const query = classify ? `classify=${encodeURIComponent(classify)}` : search;
      return {
        title: text ? `${text}_${title}` : title,
        desc: text ? `${text},${title}` : title,
        link: withReferee(`${location.href.replace(/[?#].*$/, '')}?${query}`),
        imgUrl: '',
      };
    },
    () => undefined,
    () => inform('签名校验接口获取失败!'),
  );

/** Everybody may search. What others will read is written by members. */
function Page() {
  if (!classify) return <SearchScreen />;
  if (!phoneUser.value)
    return (
      <Nothing picture="memo" lead={['去登录', toLogin]}>
        登录后可以新增和修改问题
      </Nothing>
    );
  return classify === '2' ? <NewScreen /> : <EditScreen />;
}
