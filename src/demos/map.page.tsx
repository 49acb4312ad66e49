/*
 * Shows a made-up list of stores in the shop's ordinary list box, with no request to a server. The
 * page hands the box a paged source whose loader resolves to the same five rows whenever it is
 * called.
 */
import './map.css';
import { back, ready, set_header, show } from 'shell';
import { ListBox } from '../ui/lists/list-box';
import { pagedRows } from '../ui/lists/paged-list';

interface Store {
  name: string;
  about: string;
  /** In metres. */
  distance: number;
}

/**
 * One object fills all five places, so the rows are told apart by their place and not by anything
 * in the store.
 */
const store: Store = { name: 'Lumvia 体验店', about: '到店体验，当面挑选，买好就带走', distance: 800 };

/** Five stores, without asking anybody. */
const get_agentOrderDetail = async (): Promise<Store[]> => Array(5).fill(store);

const stores = pagedRows(get_agentOrderDetail);

ready(() => {
  set_header('map', 'ABC', true, '', back);
  show(
    <div class="still-screen">
      <ListBox
        of={stores}
        empty="暂无门店"
        end="已经显示全部库存了哦~"
        row={(store, place) => <StoreRow key={place} {...store} />}
      />
    </div>,
  );
});

const StoreRow = ({ name, about, distance }: Store) => (
  <li class="store-row">
    <img src="image/temp_1.jpg" alt="" />
    <div>
      <b>{name}</b>
      <p>{about}</p>
      <p>
        距离您：<em>{distance}</em> 米
      </p>
    </div>
    <span>点击进店</span>
  </li>
);
