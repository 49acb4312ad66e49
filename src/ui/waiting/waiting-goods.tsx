import '../goods/goods-card.css';
import './waiting-goods.css';

/** Stands for goods that are on their way, in the form in which they will come. */
export const WaitingGoods = ({ layout = 'grid' }: { layout?: 'grid' | 'row' }) => (
  <ul class={`waiting-goods ${layout === 'grid' ? 'goods-grid' : 'goods-rows'}`} aria-label="正在加载">
    {[1, 2, 3, 4, 5, 6].map((place) => (
      <li key={place} class={`goods-card ${layout}`}>
        <i class="cover" />
        <span>
          <i class="line" />
          <i class="line short" />
        </span>
      </li>
    ))}
  </ul>
);
