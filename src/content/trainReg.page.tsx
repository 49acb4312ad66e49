/*
 * Shows the poster of a card tournament and sets what is shared about it in WeChat. The sign-up
 * behind it is drawn by `init_html`, which replaces the poster either with the forms for squads
 * and members or, when the address has a `search` value, with the lookup of earlier sign-ups. The
 * forms wait for `getOne`; the lookup needs no preparation.
 */
import '../ui/over/round-back.css';
import './trainReg.css';
import {
  $_GET,
  assetFolder,
  BackButton,
  offerWeChatShare,
  openPage,
  operator,
  packDomain,
  pageTitle,
  ready,
  replaceable,
  show,
  toast,
  withReferee,
} from 'shell';
import { getOne, MemberForm, SignUpForm } from './trainReg/forms';
import { Lookups } from './trainReg/lookup';
import { Music } from './trainReg/music';

/**
 * Used three times: as the page's title, as the title of the shared link and as the poster's
 * alternative text.
 */
const title = '全国80分大奖赛 火热报名中';

// The link is built from `packDomain` and not from the current address, so a page opened with
// `search=1` still shares the plain poster.
replaceable.setWeChatShare = () =>
  offerWeChatShare(
    () => ({
      title,
      desc: '首届 "Tessaro杯" 2020年全国扑克牌升级（80分）大奖赛',
      link: withReferee(`${packDomain}pubIndex.html?p=trainReg`),
      imgUrl: `${packDomain}assets/tournament-banner.svg`,
    }),
    () => undefined,
    () => toast('签名校验接口获取失败!', 1000),
  );

ready(() => {
  pageTitle.value = title;
  show(
    <div class="tournament-poster">
      <BackButton class="round-back" />
      <img src={`${assetFolder}tournament.svg`} width={375} height={750} alt={title} />
    </div>,
  );
});

/** The sign-up behind the poster. No page leads there yet: whoever opens it calls this from the console. */
async function init_html(): Promise<void> {
  if ($_GET.search) return show(<Lookup />);
  // Awaited before anything is drawn: if the settings cannot be had, this throws and the poster
  // stays.
  await getOne();
  show(<Forms />);
}
// A function of a module is not global by itself, so without this line the console would not find
// it.
Object.assign(window, { init_html });

const Lookup = () => (
  <div class="tournament">
    <header class="title-bar">
      <BackButton always />
    </header>
    <Music />
    <Banner />
    <Lookups />
  </div>
);

const Banner = () => (
  <img
    class="tournament-banner"
    src={`${assetFolder}tournament-banner.svg`}
    width={375}
    height={170}
    alt=""
  />
);

/**
 * The order counts: the place plus one picks the picture, so '会员专享' at place 1 goes with
 * `tournament-offer-2.svg`. Moving a name means renaming the pictures too.
 */
const offers = ['组队报名', '会员专享', '早报早安排'];

const Forms = () => (
  <div class="tournament">
    <Music />
    <Banner />
    {offers.map((name, place) => (
      <img
        key={name}
        class="tournament-offer"
        src={`${assetFolder}tournament-offer-${place + 1}.svg`}
        width={351}
        height={72}
        alt={name}
      />
    ))}
    <section class="tournament-card">
      <h2>参赛报名</h2>
      <SignUpForm />
    </section>
    <section class="tournament-card">
      <h2>会员入会</h2>
      <MemberForm />
    </section>
    <p hidden>主办单位：{operator.company}</p>
    <button type="button" class="button wide" onClick={() => openPage('pubIndex.html?p=trainReg&search=1')}>
      查询报名信息
    </button>
  </div>
);
