/*
 * Tells an applicant how his application stands. `examine` picks an entry from `outcomes`, which
 * gives the picture, the words and the button; the button leads to another page or, after a
 * refusal, sets the shared `isChanging`.
 */
import { goTo, type Icon, type Lead, Nothing } from 'shell';
import { isChanging } from './application';
import type { DealerApplication } from './records';

interface Outcome {
  picture: Icon;
  title: string;
  text: string;
  lead: Lead;
}

const outcomes: Record<number, Outcome> = {
  1: {
    picture: 'hourglass-done',
    title: '已提交，审核中',
    text: '预计3个工作日内审核完毕，请等待管理员审核',
    lead: ['返回商城', () => goTo('index')],
  },
  2: {
    picture: 'check-mark-button',
    title: '恭喜您，审核通过',
    text: '稍后商城的工作人员会转发您的授权证书电子档',
    lead: ['查看资质', () => goTo('applyAuthorize?qua=1', 'replace')],
  },
  3: {
    picture: 'memo',
    title: '审核未通过',
    text: '',
    lead: [
      '重新申请',
      () => {
        // Stays on this page: the signal is shared through `./application`, so no address changes.
        isChanging.value = true;
      },
    ],
  },
};

/** What has become of an application. */
export function Result({ of: { examine, reason } }: { of: DealerApplication }) {
  // `Number` lets a state sent as text, such as '3', find its entry too. The empty `text` of 3
  // makes way for the record's `reason`.
  const outcome = outcomes[Number(examine)];
  if (!outcome) return null;
  const { picture, title, text, lead } = outcome;
  return (
    <Nothing key={examine} picture={picture} advice={text || reason} lead={lead}>
      {title}
    </Nothing>
  );
}
