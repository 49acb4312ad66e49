/*
 * Draws the card with the member's balances as a slider, the amounts masked until he asks to see
 * them. `Wallet` waits for a record and the permissions, turns them with the pools into tiles, and
 * hands these to `Slides` page by page. Two signals of the module are shared by the components:
 * `seeKey`, kept through `stored`, and `bar_index`, kept through `passing`. Both are read once at
 * loading and written back at each change.
 */
import './wallet.css';
import { signal } from '@preact/signals';
import { useRef } from 'preact/hooks';
import { goTo, passing, phoneUser, stored } from 'shell';
import { pools, userInfo } from '../../ui/balances/figures';
import { Carousel } from '../../ui/pictures/carousel';
import { Card } from './card';
import { permissions, rights } from './state';
import { inSlides, ledgerOf, type Tile, tilesOf } from './tiles';

/** Whether the amounts can be read; who hasn't said so yet may have somebody beside him. */
const seeKey = signal(stored.text('seeKey') === '1');

/**
 * The signal turns first, so what is stored is the new state. Only '1' is read back as visible at
 * the next loading.
 */
function setVisible(): void {
  seeKey.value = !seeKey.value;
  stored.set('seeKey', seeKey.value ? '1' : '0');
}

/**
 * Text that is no number gives NaN, which `|| 0` turns into the first slide, as it does for an
 * empty text.
 */
const bar_index = signal(Number(passing.text('bar_index')) || 0);

function show(place: number): void {
  bar_index.value = place;
  passing.set('bar_index', String(place));
}

/** What the member has, four balances to a slide. */
export function Wallet() {
  // Until his record is there, it holds what the phone knows. Whether he runs a region, only the record tells.
  const record = userInfo.answer.value ?? (phoneUser.value && { ...phoneUser.value, alliancesAgentCount: 0 });
  // A record alone isn't enough, as the tiles depend on rights too. While the permissions are
  // awaited a placeholder stands here; when they are missing the whole card stays away.
  if (!record || !permissions.answer.value) {
    if (permissions.isMissing.value) return null;
    return (
      <Card title="我的钱包" class="wallet">
        <i class="awaited-tiles" role="status" aria-label="正在加载" />
      </Card>
    );
  }
  return (
    <Card title="我的钱包" class="wallet" all={<Eye />}>
      <Slides of={inSlides(tilesOf(rights.value, record, pools.answer.value))} />
    </Card>
  );
}

const Eye = () => (
  <button type="button" class="eye" aria-label="显示金额" aria-pressed={seeKey.value} onClick={setVisible}>
    <svg
      viewBox="0 0 24 24"
      fill="none"
      stroke="currentColor"
      stroke-width="1.600"
      stroke-linecap="round"
      aria-hidden="true"
    >
      {seeKey.value ? (
        <path d="M2.500 12S6 5.500 12 5.500 21.500 12 21.500 12 18 18.500 12 18.500 2.500 12 2.500 12zM12 9a3 3 0 1 0 0 6 3 3 0 1 0 0-6" />
      ) : (
        <path d="M2.500 9.500C4.500 13 8 15 12 15s7.500-2 9.500-5.500M5 12.500l-2 2.500M9 14.800L8.200 18M15 14.800l.8 3.200M19 12.500l2 2.500" />
      )}
    </svg>
  </button>
);

function Slides({ of: slides }: { of: Tile[][] }) {
  const box = useRef<HTMLDivElement>(null);
  // Only scrolls, by one full width of the list. `bar_index` is not touched here: it changes when
  // the carousel calls `show`.
  const turn = (by: -1 | 1) => {
    const list = box.current?.querySelector('.slides');
    list?.scrollBy({ left: by * list.clientWidth, behavior: 'smooth' });
  };
  // The remembered place may lie beyond the slides there are now: 3 with two slides gives 1.
  // Without slides it is -1, and neither arrow appears.
  const place = Math.min(bar_index.value, slides.length - 1);
  return (
    <div class="slider" ref={box}>
      {place > 0 && <Arrow to="left" act={() => turn(-1)} />}
      {place < slides.length - 1 && <Arrow to="right" act={() => turn(1)} />}
      <Carousel label="我的钱包" every={0} endless={false} start={place} onChange={show}>
        {slides.map((tiles, at) => (
          <ul key={at} class="tiles">
            {tiles.map((tile) => (
              <li key={tile.kind}>
                <Balance tile={tile} />
              </li>
            ))}
          </ul>
        ))}
      </Carousel>
    </div>
  );
}

const Arrow = ({ to, act }: { to: 'left' | 'right'; act: () => void }) => (
  <button type="button" class={`arrow ${to}`} aria-label={to === 'left' ? '上一页' : '下一页'} onClick={act}>
    {to === 'left' ? '‹' : '›'}
  </button>
);

/**
 * The mask has the same four asterisks whatever the amount, so it doesn't tell how long the amount
 * is or whether there is one. An empty amount reads '--' and goes without its unit.
 */
const Balance = ({ tile }: { tile: Tile }) => (
  <button type="button" onClick={() => goTo(ledgerOf(tile))}>
    {seeKey.value ? (
      <b>
        {tile.amount || '--'}
        {tile.amount && tile.unit && <small>{tile.unit}</small>}
      </b>
    ) : (
      <b>****</b>
    )}
    {tile.title}
  </button>
);
