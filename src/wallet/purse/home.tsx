/*
 * Shows the purse's first screen: the available and frozen tokens, the ways to further screens,
 * and either one dividend button or two tiles, depending on `readsChain`. The buttons built here
 * go through `open`, so choosing one changes the address and no state of this screen. The account
 * arrives as a prop, while the sum of the running releases is read from an answer that this screen
 * doesn't ask for itself.
 */
import type { ComponentChildren } from 'preact';
import { assetFolder, goTo } from 'shell';
import { Purse } from '../../ui/balances/purse';
import { LineIcon } from '../../ui/pictures/line-icon';
import { readsChain, type TokenAccount } from './account';
import { running, sumsOf } from './releases';
import { calcNumber } from './rules';

/**
 * `done` goes into the address as it stands, so it has to be plain text that needs no escaping.
 */
const open = (done: string) => goTo(`pubIndex?p=purse&done=${done}`);

/**
 * `done` also serves as the key of the button, so no two entries may share it. The last part is
 * path data for `LineIcon`.
 */
const ways: [name: string, done: string, path: string][] = [
  ['转入', 'rollIn', 'M12 4v11m-4.5-4.5L12 15l4.5-4.5M4.5 16v3.5h15V16'],
  ['转出', 'rollOut', 'M12 15V4M7.5 8.5 12 4l4.5 4.5M4.5 16v3.5h15V16'],
  ['记录', 'record', 'M6 3.5h12v17l-3-2-3 2-3-2-3 2zM9 8.5h6M9 12.5h6'],
];

export function Home({ own }: { own: TokenAccount }) {
  // Empty until the releases have been answered; the tile then shows its name without a sum.
  const releases = running.answer.value;
  return (
    <div class="token-home">
      <Purse label="可用 Token" amount={String(calcNumber(own.availableTokenNumber))} picture="coin">
        <p class="part">
          冻结 Token<b>{own.pledgeNumber}</b>
        </p>
        <div class="token-ways">
          {ways.map(([name, done, path]) => (
            <button key={done} type="button" onClick={() => open(done)}>
              <LineIcon path={path} />
              {name}
            </button>
          ))}
        </div>
      </Purse>
      {readsChain ? (
        <button type="button" class="button wide" onClick={() => open('pledgeDividend')}>
          质押分红
        </button>
      ) : (
        <div class="token-tiles">
          <Tile name="释放通证" done="releaseRecord" picture="seedling">
            {releases && (
              <>
                正在释放额度数：<b>{sumsOf(releases).surplus}</b>
              </>
            )}
          </Tile>
          <Tile name="质押分红" done="pledgeDividend" picture="locked-with-key">
            赎回中的金额 <b>{own.redeemNumber}</b>
          </Tile>
        </div>
      )}
    </div>
  );
}

interface TileProps {
  name: string;
  done: string;
  picture: string;
  children: ComponentChildren;
}

/**
 * `picture` is both the class of the button and the file name of its icon, so renaming one means
 * renaming the other.
 */
const Tile = ({ name, done, picture, children }: TileProps) => (
  <button type="button" class={picture} onClick={() => open(done)}>
    <img src={`${assetFolder}icons/${picture}.svg`} alt="" width="76" height="76" />
    <strong>{name}</strong>
    <small>{children}</small>
  </button>
);
