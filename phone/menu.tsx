/*
 * Draws the developer's controls from the same signals that the phone runs on and sends nearly
 * every change through the phone object that tests use too. The menu therefore keeps no state of
 * its own here: a control calls a method, the method sets a signal, and the new value comes back
 * in the next drawing, also when a test made the change. Moving between browser, app and WeChat is
 * the exception, being a link to another host, because the kind of phone is fixed when the
 * document loads.
 */
import { state } from './app';
import { BackOffice } from './back-office';
import { beforeCamera } from './camera';
import { phone } from './control';
import {
  cities,
  hasWeChat,
  isApp,
  isOnline,
  packageFolder,
  position,
  shownPage,
  size,
  system,
} from './device';
import { Icon, type IconName } from './icons';
import { front, views } from './views';
import './menu.css';

/**
 * Type, title and content are what is pushed; name and icon only dress the button and are split
 * off before sending. The name is also the button's key, so it has to be unique.
 */
const messages: { type: string; name: string; icon: IconName; title: string; content: string }[] = [
  {
    type: '1',
    name: 'Activity',
    icon: 'activity',
    title: '林小满赞了你的评价',
    content: '“蜂蜜很香，孩子喜欢。”',
  },
  {
    type: '2',
    name: 'Notice',
    icon: 'notice',
    title: '周末会员日',
    content: '全场满 199 减 30，今晚 8 点开始',
  },
  {
    type: '3',
    name: 'Friend paid',
    icon: 'payment',
    title: '好友已代付',
    content: '你的订单已由好友付款，等待发货',
  },
  { type: '4', name: 'Parcel', icon: 'parcel', title: '包裹正在派送', content: '快递员正在送往杭州市西湖区' },
];

/** What a developer can do with the phone, beside it. */
export function Menu() {
  // Methods of the phone are handed over detached from it, so they must not rely on this. For the
  // camera, undefined means refused and an empty text means allowed with no code in view; hence
  // the field for the code is drawn only while the camera is allowed, and switching it off and on
  // again clears the code. A position is matched to its city by identity, not by coordinates. The
  // empty option is no key of the cities, so choosing it looks up undefined, which makes the phone
  // refuse.
  return (
    <aside class="menu">
      <Places />
      <section class="card keys">
        <Key icon="back" name="Back" press={phone.pressBack} disabled={system.value === 'ios' && isApp} />
        {isApp && <Key icon="home" name="Home" press={phone.pressHome} disabled={state.value !== 'open'} />}
        <Key icon="restart" name="Restart" press={phone.restart} />
      </section>
      <section class="card">
        <h2>Phone</h2>
        <Choice
          name="System"
          options={{ android: 'Android', ios: 'iOS' }}
          chosen={system.value}
          choose={phone.setSystem}
        />
        <Choice
          name="Screen"
          options={{ '375×812': '375×812', '360×640': '360×640' }}
          chosen={size.value}
          choose={phone.setSize}
        />
        <Switch name="Online" isOn={isOnline.value} turn={phone.setOnline} />
        {isApp && <Switch name="WeChat installed" isOn={hasWeChat.value} turn={phone.setWeChatInstalled} />}
        <Switch
          name="Camera"
          isOn={beforeCamera.value !== undefined}
          turn={(isOn) => phone.setCamera(isOn ? '' : undefined)}
        />
        {beforeCamera.value !== undefined && (
          <label class="row">
            Code before it
            <input
              value={beforeCamera.value}
              placeholder="none"
              onInput={({ currentTarget }) => phone.setCamera(currentTarget.value)}
            />
          </label>
        )}
        <label class="row">
          Position
          <select
            value={Object.entries(cities).find(([, place]) => place === position.value)?.[0] ?? ''}
            onChange={({ currentTarget }) =>
              phone.setPosition(cities[currentTarget.value as keyof typeof cities])
            }
          >
            {Object.keys(cities).map((city) => (
              <option key={city}>{city}</option>
            ))}
            <option value="">Refused</option>
          </select>
        </label>
      </section>
      {isApp && (
        <section class="card">
          <h2>Push a message</h2>
          <div class="messages">
            {messages.map(({ name, icon, ...message }) => (
              <button type="button" key={name} onClick={() => phone.sendPush(message)}>
                <Icon name={icon} />
                {name}
              </button>
            ))}
          </div>
        </section>
      )}
      <BackOffice />
      {isApp && <WebViews />}
      <button type="button" class="erase" onClick={phone.clearStorage}>
        Clear storage and restart
      </button>
    </aside>
  );
}

/** The same page in the three places where members open it. */
function Places() {
  // Encoding keeps a page's own query inside the one parameter: a.html?id=1&b=2 becomes
  // a.html%3Fid%3D1%26b%3D2. Bare, its second part would be read as a parameter of the frame.
  const query = `?page=${encodeURIComponent(shownPage.value)}`;
  return (
    <nav class="groove places" aria-label="Opened in">
      {Object.entries({ browser: 'Browser', app: 'App', wechat: 'WeChat' }).map(([host, name]) => (
        <a
          key={host}
          href={`//${host}.localhost:${location.port}/${query}`}
          aria-current={location.hostname.startsWith(`${host}.`)}
        >
          {name}
        </a>
      ))}
    </nav>
  );
}

/**
 * Without a value for disabled the key can be pressed.
 */
function Key(props: { icon: IconName; name: string; press: () => void; disabled?: boolean }) {
  return (
    <button type="button" disabled={props.disabled} onClick={props.press}>
      <Icon name={props.icon} />
      {props.name}
    </button>
  );
}

/**
 * The keys of the options are the values handed to choose, and their texts are the labels. The
 * name also groups the radio buttons, so two choices in the menu must not share one. Picking the
 * option that is already chosen fires no change, which spares the app a restart when the current
 * system is clicked again.
 */
function Choice<T extends string>(props: {
  name: string;
  options: Record<T, string>;
  chosen: T;
  choose: (option: T) => void;
}) {
  return (
    <fieldset class="row">
      <legend>
        <span>{props.name}</span>
      </legend>
      <span class="groove">
        {(Object.keys(props.options) as T[]).map((option) => (
          <label key={option}>
            <input
              type="radio"
              name={props.name}
              checked={option === props.chosen}
              onChange={() => props.choose(option)}
            />
            {props.options[option]}
          </label>
        ))}
      </span>
    </fieldset>
  );
}

/**
 * Shows what it is given and only reports the wish to change, so turn has to set whatever isOn is
 * read from.
 */
function Switch(props: { name: string; isOn: boolean; turn: (on: boolean) => void }) {
  return (
    <label class="row">
      {props.name}
      <input
        type="checkbox"
        role="switch"
        class="switch"
        aria-checked={props.isOn}
        checked={props.isOn}
        onChange={({ currentTarget }) => props.turn(currentTarget.checked)}
      />
    </label>
  );
}

/**
 * The list runs from the front to the back, the reverse of the stored order. It is copied first
 * because reverse works in place and would turn round the signal's own array. Pages of the package
 * lose their folder and show as a short name, while addresses of other sites stay whole.
 */
function WebViews() {
  return (
    <section class="card">
      <h2>Web views</h2>
      <ol class="web-views">
        {[...views.value].reverse().map((view) => (
          <li key={view.key} class={view === front.value ? 'is-front' : view.isShown ? '' : 'is-hidden'}>
            <b>{view.key}</b>
            <span>{view.location.replace(packageFolder, '')}</span>
          </li>
        ))}
      </ol>
    </section>
  );
}
