import type { ComponentChild } from 'preact';
import {
  BackButton,
  drawLayer,
  Nothing,
  noRead_data,
  pageTitle,
  phoneUser,
  ready,
  set_footer,
  show,
  stored,
  unreadBadges,
  whenShown,
} from 'shell';
import { ListBox } from '../ui/lists/list-box';
import type { PagedRows } from '../ui/lists/paged-list';
import { Tabs } from '../ui/lists/tabs';
import {
  areAllChosen,
  choose,
  doneDel,
  dynamic,
  header_left_touch,
  header_right_touch,
  isChosen,
  isEditing,
  isEmpty,
  isRead,
  names,
  notices,
  renew,
  tab,
} from './message/lists';
import { DynamicCard, NoticeCard } from './message/rows';

ready(() => {
  if (!phoneUser.value) return;
  pageTitle.value = '消息';
  // The shell counts them as the page begins; what it has stored may be older than what the lists show.
  stored.remove('noReadData');
  drawLayer('header', <Header />, 'before');
  set_footer('message');
  show(<Messages />);
  // The notice that led to the page before this one may not be told as read yet.
  if (stored.text('dataId')) renew();
});
whenShown(renew);

const Header = () => (
  <header class="title-bar">
    {isEditing.value ? (
      <button type="button" class="select-all" onClick={header_left_touch}>
        {areAllChosen.value ? '全不选' : '全选'}
      </button>
    ) : (
      <BackButton />
    )}
    <h1>消息</h1>
    {(isEditing.value || !isEmpty.value) && (
      <div class="right">
        <button type="button" onClick={header_right_touch}>
          {isEditing.value ? '取消' : '编辑'}
        </button>
      </div>
    )}
  </header>
);

const Messages = () => (
  <div class="still-screen over-tabs messages">
    <Tabs names={names.map(named)} current={tab} page={MessagesOfTab} />
    {isEditing.value && (
      <footer class="actions answers">
        <button
          type="button"
          class="button soft grey"
          disabled={isRead.isBusy.value}
          onClick={() => isRead()}
        >
          标记已读
        </button>
        <button type="button" class="button soft" disabled={doneDel.isBusy.value} onClick={() => doneDel()}>
          删除
        </button>
      </footer>
    )}
  </div>
);

/** A tab's name, with the number of its unread messages. */
function named(name: string, place: number): ComponentChild {
  const count = unreadBadges(noRead_data.value).tabs[place];
  return (
    <>
      {name}
      {count && <b class="badge-count">{count}</b>}
    </>
  );
}

function MessagesOfTab(place: number) {
  const list = dynamic[place];
  if (list) return messages(place, list, (message) => <DynamicCard dynamic={message} />);
  return messages(place, notices, (notice) => <NoticeCard notice={notice} />);
}

const messages = <T extends { id: number }>(
  place: number,
  list: PagedRows<T>,
  card: (message: T) => ComponentChild,
) => (
  <ListBox
    of={list}
    refresh={renew}
    empty={<Nothing picture="speech-balloon">暂无{names[place]}信息</Nothing>}
    end=""
    row={(message) => (
      <Row key={message.id} id={message.id}>
        {card(message)}
      </Row>
    )}
  />
);

/** A message. While the member edits the list, a mark beside it ticks it. */
const Row = ({ id, children }: { id: number; children: ComponentChild }) => (
  <li class="message">
    {isEditing.value && (
      <button
        type="button"
        class="mark"
        aria-pressed={isChosen(id)}
        aria-label="选择"
        onClick={() => choose(id)}
      />
    )}
    {children}
  </li>
);
