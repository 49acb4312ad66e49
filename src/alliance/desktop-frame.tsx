/*
 * Returns the pieces as markup, most of them from plain functions that draw just what they are
 * given. The top bar and the cart box keep state. One signal names the list that is dropped down,
 * so opening one closes another, and the box holds its own position while it is open. Both listen
 * for clicks on the whole document to close, which is why clicks that must leave them open are
 * stopped on their way up. The cart box finds its button in the navigation bar by id.
 */
import './desktop-frame.css';
import { signal, useSignal } from '@preact/signals';
import type { ComponentChildren } from 'preact';
import { useEffect } from 'preact/hooks';
import { $_GET, assetFolder, decoded, inYuan, mallDetail, operator, phoneUser, slogan } from 'shell';
import { logOut } from '../account/personal/log-out';
import { inform } from '../ui/over/dialog';

/**
 * The frame of a shop site for desktop browsers: bars, cells and menus that a page puts together. Their links lead to
 * screens of such a site, each the home page with the parameter `p`. No page of this client uses it.
 */

/** The screen in front. */
const p = decoded($_GET.p) || 'index';

interface Link {
  url: string;
  title: string;
}

interface GoodsCell {
  /** Without one the cell leads nowhere. */
  url: string;
  src: string;
  /**
   * Also serves as the key of the cell, so no two cells of one list may share it.
   */
  title: string;
  /** Yuan. */
  price: number;
  /** In a grid only. */
  subtitle?: string;
}

/**
 * Appends `query` as it stands, so it has to begin with `&` and be encoded already:
 * `screen('service', '&type=1')` gives `index.html?p=service&type=1`.
 */
const screen = (key: string, query = '') => `index.html?p=${key}${query}`;

/** A link, or just its content where it leads nowhere. */
const Anchor = ({ url, children }: { url?: string; children: ComponentChildren }) =>
  url ? <a href={url}>{children}</a> : <span>{children}</span>;

/** The list that is dropped down from the top bar. */
const dropped = signal<'' | 'account' | 'service' | 'app'>('');

/**
 * Returns a handler instead of acting at once, so that it can be handed straight to `onMouseEnter`
 * or `onClick`.
 */
const drop = (list: typeof dropped.value) => () => {
  dropped.value = list;
};

/** Leaves a list that the pointer has left, and no other that was opened meanwhile. */
const leave = (list: typeof dropped.value) => () => {
  if (dropped.value === list) dropped.value = '';
};

/**
 * The bar is a component of its own because it uses an effect: called as a plain function, its
 * hook would count among those of the caller.
 */
export const set_top_html = () => <TopBar />;

function TopBar() {
  useEffect(() => {
    // The app list stays when the pointer leaves it and is closed by a click anywhere. Going
    // through `leave('app')` keeps that click from closing the account list, whose button opens it
    // with a click that reaches the document as well. The APP button stops its own click, which
    // would otherwise close the list it belongs to.
    const close = leave('app');
    document.addEventListener('click', close);
    return () => document.removeEventListener('click', close);
  }, []);
  return (
    <div class="desktop-top">
      <p>
        {operator.mall}，{slogan}
      </p>
      <ul>
        <Visitor />
        <li>
          <a href={screen('cart')}>购物车</a>
        </li>
        <li>
          <a href={screen('order')}>我的订单</a>
        </li>
        <li onMouseEnter={drop('service')} onMouseLeave={leave('service')}>
          客户服务
          {dropped.value === 'service' && (
            <ul>
              <li>
                <a href={screen('service')}>客服中心</a>
              </li>
              <li>
                <a href={screen('help')}>帮助中心</a>
              </li>
              <li>商城招商</li>
              <li>
                <a href={screen('service', '&type=1')}>意见建议</a>
              </li>
            </ul>
          )}
        </li>
        <li onMouseEnter={drop('app')}>
          <button type="button" onClick={(event) => event.stopPropagation()}>
            APP
          </button>
          {dropped.value === 'app' && <p>下载领取新人专享</p>}
        </li>
      </ul>
    </div>
  );
}

function Visitor() {
  const account = phoneUser.value?.user_account;
  if (!account)
    return (
      <>
        <li>
          <a href={screen('login')}>登录</a>
        </li>
        <li>
          <a href={screen('register')}>注册</a>
        </li>
      </>
    );
  // The middle of the account is hidden: the first three characters and everything from the eighth
  // on remain, so `abcdefghijk` is shown as `abc****hijk`. The button opens the list by a click
  // too, for those who have no pointer to move over it.
  return (
    <li onMouseEnter={drop('account')} onMouseLeave={leave('account')}>
      <button type="button" onClick={drop('account')}>
        {account.slice(0, 3)}****{account.slice(7)}
      </button>
      {dropped.value === 'account' && (
        <ul>
          {['我的收藏', '我的积分'].map((name) => (
            <li key={name}>
              <button type="button" onClick={() => inform(name)}>
                {name}
              </button>
            </li>
          ))}
          <li>
            <button type="button" onClick={() => logOut()}>
              退出登录
            </button>
          </li>
        </ul>
      )}
    </li>
  );
}

/**
 * The placeholder stands until the mall's details bring a logo. The signal is read while drawing,
 * so the component that calls this is drawn again when they arrive.
 */
export const set_logo = () => (
  <div class="desktop-logo">
    <img src={mallDetail.value?.logo ?? `${assetFolder}no-picture.svg`} alt={operator.mall} />
  </div>
);

/**
 * The key becomes the parameter `p`, and the part becomes `key`, which tells the entries with the
 * same screen apart. Parts are texts on purpose: '0' counts as true where the link is built, while
 * the number 0 would not yield `&key=0`. Titles serve as keys of the list and must differ.
 */
const sections: [key: string, title: string, part?: string][] = [
  ['index', '首页'],
  ['foodcourt', '美食天地', '0'],
  ['foodcourt', '个护美妆', '1'],
  ['foodcourt', '箱包配饰', '2'],
  ['5', '物流查询'],
  ['consult', '商城咨询'],
];

/** The entry of the screen in front leads nowhere. */
export const set_nav = (current: string) => (
  <nav class="desktop-nav">
    <ul>
      {sections.map(([key, title, part]) => {
        // An entry without a part is current by its key alone. With `foodcourt` in front and
        // `key=1` in the address, only the entry with part '1' is marked, not its two neighbours.
        const isCurrent = key === current && (part === undefined || part === decoded($_GET.key));
        return (
          <li key={title} aria-current={isCurrent ? 'page' : undefined}>
            <Anchor url={isCurrent ? '' : screen(key, part && `&key=${part}`)}>{title}</Anchor>
          </li>
        );
      })}
    </ul>
    <input type="search" placeholder={`${operator.mall}为您服务`} aria-label="搜索" />
    <button type="button">搜索</button>
    <button type="button" id={cartButton}>
      购物车<sup>5</sup>
    </button>
  </nav>
);

/**
 * Marks the first label as active and nothing else: there is no handler here, so a page that
 * switches tabs has to listen itself and can read the position from `data-index`.
 */
export const get_tab = (labels: string[], kind = '') => (
  <ul class={`desktop-tabs ${kind}`}>
    {labels.map((label, index) => (
      <li key={label} class={index ? '' : 'active'} data-index={index}>
        {label}
      </li>
    ))}
  </ul>
);

/** Type '1' is a grid of centred cells, which have a subtitle; any other a row. */
export const get_goods = (cells: GoodsCell[], kind = '', type = '') => (
  <ul class={`desktop-goods ${type === '1' ? 'grid' : ''} ${kind}`}>
    {cells.map(({ url, src, title, price, subtitle }) => (
      <li key={title}>
        <Anchor url={url}>
          <img src={src} alt="" />
          <b>{title}</b>
          <em>￥{inYuan(price)}</em>
          {type === '1' && <small>{subtitle}</small>}
        </Anchor>
      </li>
    ))}
  </ul>
);

/**
 * With an empty `url` the picture is drawn without a link.
 */
export const get_ad = ({ url, src }: { url: string; src: string }, kind = '') => (
  <div class={`desktop-advert ${kind}`}>
    <Anchor url={url}>
      <img src={src} alt="" />
    </Anchor>
  </div>
);

interface SectionTitle {
  title: string;
  subtitle?: string;
  /**
   * Without it `moreUrl` has no effect, whichever type the title is.
   */
  isMore?: boolean;
  moreUrl?: string;
  /**
   * Drawn on the right of the title with slashes between them; the centred type leaves them out.
   */
  link?: Link[];
}

/** Type '1' is centred; any other stands on the left, with links on the right. */
export function get_top({ title, subtitle, isMore, moreUrl, link = [] }: SectionTitle, kind = '', type = '') {
  // Used by the centred type only, where the title itself is the link to more. Without `isMore`
  // the empty text makes `Anchor` draw the bare title.
  const more = isMore ? moreUrl : '';
  if (type === '1')
    return (
      <header class={`desktop-title centred ${kind}`}>
        <h2>
          <Anchor url={more}>{title}</Anchor>
        </h2>
        {subtitle && <p>{subtitle}</p>}
      </header>
    );
  return (
    <header class={`desktop-title ${kind}`}>
      <h2>{title}</h2>
      {subtitle && <p>{subtitle}</p>}
      <div>
        {link.map(({ url, title }, place) => (
          <span key={title}>
            {place > 0 && ' / '}
            <a href={url}>{title}</a>
          </span>
        ))}
        {isMore && (
          <a class="more" href={moreUrl}>
            查看更多&gt;
          </a>
        )}
      </div>
    </header>
  );
}

const badges = [
  ['真', '专业鉴定 ● 专业鉴定'],
  ['正', '官方正品 ● 保真到代'],
  ['实', '地利高质 ● 践行实践'],
  ['惠', '增值服务 ● 尽享优惠'],
];
const columns: [title: string, entries: string[]][] = [
  ['服务保障', ['正品保障', '7天无理由退货', '退换货返运费', '7x15小时客户服务']],
  ['支付方式', ['公司转账', '货到付款', '在线支付', '分期付款']],
  ['商家服务', ['培训中心', '商家入驻', '服务市场']],
  ['物流配送', ['免运费', '海外配送', 'EMS']],
];

export const get_footer = () => (
  <footer class="desktop-footer">
    <ul>
      {badges.map(([sign, line]) => (
        <li key={sign}>
          <b>{sign}</b>
          {line}
        </li>
      ))}
    </ul>
    {columns.map(([title, entries]) => (
      <dl key={title}>
        <dt>{title}</dt>
        {entries.map((entry) => (
          <dd key={entry}>{entry}</dd>
        ))}
      </dl>
    ))}
  </footer>
);

/** The cart button of the navigation bar, to which the cart box belongs. */
const cartButton = 'desktop-cart-button';

export const set_cartBox = () => <CartBox />;

/**
 * `count` is the number of rows, and each row stands for two pieces, so the total below them is 68
 * × 2 × 5 = 680 yuan.
 */
const sample = { name: '当季土蜂蜜 500g', price: 68, count: 5 };

/** Hangs below the cart button, where the page has one, and shows how it will look. */
function CartBox() {
  // Null while the box is closed. Otherwise it is the position, handed to the element as its
  // style.
  const box = useSignal<{ top: string; right: string } | null>(null);
  useEffect(() => {
    // Looked up once, after the first drawing. The navigation bar has to be on the page by then,
    // or the box never opens.
    const button = document.getElementById(cartButton);
    if (!button) return;
    const open = (event: MouseEvent) => {
      // Without this the same click would go on to the document, where `close` would shut the box
      // again at once.
      event.stopPropagation();
      // The rectangle is measured from the top of the window, so the scrolled distance is added to
      // get a place on the page: a button 100 px down a window scrolled by 400 puts the box at
      // 538px.
      const top = button.getBoundingClientRect().top + window.scrollY + 38;
      // Half of what the window has beyond 1083 px: at a width of 1483 the box stands 200px from
      // the right edge. It is worked out at each click on the button, so resizing the window does
      // not move an open box.
      box.value = { top: `${top}px`, right: `${(window.innerWidth - 1083) / 2}px` };
    };
    const close = () => {
      box.value = null;
    };
    button.addEventListener('click', open);
    document.addEventListener('click', close);
    // These listeners are added by hand, so they have to be taken off by hand when the box leaves
    // the page. That needs the very same functions, which is why they have names.
    return () => {
      button.removeEventListener('click', open);
      document.removeEventListener('click', close);
    };
  }, []);
  // Has to stay below the hooks, which must run in the same order whether the box is open or
  // closed.
  if (!box.value) return null;
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: A click in the box only leaves it open.
    // biome-ignore lint/a11y/useKeyWithClickEvents: A key does not close it.
    <div class="desktop-cart" style={box.value} onClick={(event) => event.stopPropagation()}>
      <ul>
        {Array.from({ length: sample.count }, (_, row) => (
          <li key={row}>
            <img src={`${assetFolder}no-picture.svg`} alt="" />
            {sample.name}
            <em>￥{inYuan(sample.price)}</em>
            x2
            <i>✖</i>
          </li>
        ))}
      </ul>
      <footer>
        总计：￥{inYuan(sample.price * 2 * sample.count)}
        <b>去结算</b>
      </footer>
    </div>
  );
}

/**
 * An entry with an empty `url`, such as the screen in front, is drawn as plain text.
 */
export const set_breadcrumb = (entries: Link[]) => (
  <p class="desktop-breadcrumb">
    {entries.map(({ url, title }, place) => (
      <span key={title}>
        {place > 0 && '>'}
        <Anchor url={url}>{title}</Anchor>
      </span>
    ))}
  </p>
);

/**
 * Here `url` is the key of a screen, not an address; `screen` makes the link of it. `more` is set
 * raised behind the title: an empty text still draws its empty element, and only a missing one
 * draws none.
 */
export const part_menu_data: [title: string, entries: { url: string; title: string; more?: string }[]][] = [
  [
    '账号管理',
    [
      { url: 'userinfo', title: '账号信息' },
      { url: 'address_list', title: '地址管理' },
      { url: 'account', title: '账号安全' },
      { url: 'wallet', title: '我的钱包' },
      { url: 'collect', title: '我的收藏', more: '' },
      { url: 'history', title: '我的足迹' },
    ],
  ],
  [
    '交易管理',
    [
      { url: 'order', title: '订单管理' },
      { url: 'integral', title: '消费积分' },
      { url: 'coupon', title: '优惠券', more: '(0)' },
    ],
  ],
];

/** The member's screens. With `flag` also the one in front can be opened, as one that lies below it. */
export const get_address_part = (current = p, flag = false) => (
  <div class="desktop-account">
    <nav>
      {part_menu_data.map(([title, entries]) => (
        <dl key={title}>
          <dt>{title}</dt>
          {entries.map(({ url, title, more }) => (
            <dd key={url} aria-current={url === current ? 'page' : undefined}>
              <Anchor url={url === current && !flag ? '' : screen(url)}>
                {title}
                {more !== undefined && <sup>{more}</sup>}
              </Anchor>
            </dd>
          ))}
        </dl>
      ))}
    </nav>
    <section />
  </div>
);
