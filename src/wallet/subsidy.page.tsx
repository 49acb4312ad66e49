/*
 * Draws a fixed sketch of a campaign page from three short lists. It asks for no data and needs no
 * member, so it is shown to whoever opens it.
 */
import { assetFolder, ready, set_header, show } from 'shell';
import { Price } from '../ui/goods/price';

ready(() => {
  set_header('subsidy', '十亿补贴');
  show(<Subsidy />);
});

/**
 * The first name is marked as current by its place: 0 is falsy and gets the class, while 1 to 3
 * get none.
 */
const tabs = ['精选', '推荐', '礼包区', '积分区'];
/**
 * These serve both as keys and as names of icon files, so they must differ from each other and
 * exist in the icon folder.
 */
const goods = ['package', 'wrapped-gift', 'shopping-bags'];
const adverts = ['red-envelope', 'ticket'];

const Icon = ({ name }: { name: string }) => <img src={`${assetFolder}icons/${name}.svg`} alt="" />;

/** How the campaign will look. Its goods are still to come, so nothing here leads anywhere. */
const Subsidy = () => (
  <div class="subsidy">
    <header>
      <Icon name="money-bag" />
      <b>十亿补贴</b>
    </header>
    <ul class="kinds">
      {tabs.map((name, place) => (
        <li key={name} class={place ? '' : 'current'}>
          {name}
        </li>
      ))}
    </ul>
    {goods.map((name) => (
      <article key={name}>
        <Icon name={name} />
        <div>
          <h2>主标题主标题主标题</h2>
          <p>主标题主标题主标题主标题...</p>
          <div class="offer">
            <Price amount="498" />
            <small>补贴价</small>
            <span class="button soft">马上抢</span>
          </div>
        </div>
      </article>
    ))}
    <footer>
      {adverts.map((name) => (
        <Icon key={name} name={name} />
      ))}
    </footer>
  </div>
);
