import '../ui/over/round-back.css';
import { effect } from '@preact/signals';
import {
  $_GET,
  BackButton,
  Nothing,
  offerWeChatShare,
  packDomain,
  pageTitle,
  ready,
  replaceable,
  setWeChatShare,
  show,
  statusBar,
  topicSharePicture,
  withReferee,
} from 'shell';
import { PullDown } from '../ui/lists/pull-down';
import { pageModules } from '../ui/modules/page-modules';
import { Awaited, askForMissing } from '../ui/waiting/needed';

/** A festival or campaign, put together by the operator. */
const topic = pageModules($_GET.id || 3);

const share = {
  title: '全新升级，全新模式，全场累计消费满198元即可升级达人',
  desc: '可省钱，可代理，可批发，可建渠道，健康，民生，用的上的好产品，将越来越丰富、时时更新、值得期待！',
  imgUrl: topicSharePicture,
};

/** The first module's title carries the topic's: a name for the operator, the page's title and what is shared. */
function readTexts(texts: string): void {
  const [, title, shareTitle, shareDesc, shareImgUrl] = texts.split('##');
  if (title) pageTitle.value = title;
  if (shareTitle) share.title = shareTitle;
  if (shareDesc) share.desc = shareDesc;
  if (shareImgUrl) share.imgUrl = shareImgUrl;
}

/** Who shares early would share the usual texts; so the menus wait for the topic's. */
replaceable.setWeChatShare = () => {
  if (!topic.answer.value && !topic.isMissing.value) return;
  const id = $_GET.id ? `&id=${$_GET.id}` : '';
  const link = `${packDomain}pubIndex.html?p=duanwu&refer=1${id}`;
  offerWeChatShare(
    () => ({ ...share, link: withReferee(link) }),
    () => undefined,
  );
};

ready(() => {
  effect(() => {
    readTexts(topic.answer.value?.[0]?.title ?? '');
    setWeChatShare();
  });
  topic.background.subscribe((ground = '') => {
    if (!ground.startsWith('url')) statusBar.value = ground;
  });
  topic.ask();
  show(<Topic />);
});

async function refresh(): Promise<void> {
  await Promise.all([topic.ask(), askForMissing()]);
}

function Topic() {
  return (
    <div class="still-screen topic">
      <BackButton always class="round-back" />
      <PullDown refresh={refresh}>
        <h1 class="page-name">{pageTitle.value || '活动'}</h1>
        <div class="ground" style={{ background: topic.background.value }}>
          <Content />
        </div>
      </PullDown>
    </div>
  );
}

function Content() {
  const modules = topic.answer.value;
  if (!modules) return <Awaited of={topic} name="活动" />;
  // A link to a topic outlives it.
  if (!modules.length) return <Nothing picture="hourglass-done">更多产品敬请期待</Nothing>;
  return (
    <>
      <topic.View />
      <p class="ending">更多产品敬请期待</p>
    </>
  );
}
