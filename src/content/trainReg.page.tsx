import './trainReg.css';
import {
  assetFolder,
  offerWeChatShare,
  packDomain,
  pageTitle,
  ready,
  replaceable,
  show,
  toast,
  withReferee,
} from 'shell';

const title = '全国80分大奖赛 火热报名中';

replaceable.setWeChatShare = () =>
  offerWeChatShare(
    () => ({
      title,
      desc: '首届 "Tessaro杯" 2020年全国扑克牌升级（80分）大奖赛',
      link: withReferee(`${packDomain}pubIndex.html?p=trainReg`),
      imgUrl: `${packDomain}assets/tournament.svg`,
    }),
    () => undefined,
    () => toast('签名校验接口获取失败!', 1000),
  );

ready(() => {
  pageTitle.value = title;
  show(
    <main class="tournament-poster">
      <img src={`${assetFolder}tournament.svg`} width={375} height={750} alt={title} />
    </main>,
  );
});
