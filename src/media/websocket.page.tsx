/*
 * Runs a conversation between two parties, on a page of its own or in a frame. The start finds the
 * parties, opens the chat and draws Talk, which shows a waiting state until the history has come.
 * The Chat object holds the state they share: formSubmit sends through it, Talk draws its
 * messages, Waiting adds those not yet sent, and Earlier asks for older ones. In a frame, going
 * back, logging in and news are passed on to the outer page.
 */
import './websocket/chat.css';
import { useEffect, useRef } from 'preact/hooks';
import {
  $_GET,
  back,
  depart,
  get_imageView,
  keepUntilLogin,
  Nothing,
  ready,
  replaceable,
  return_newsrc,
  set_header,
  show,
  toast,
} from 'shell';
import { askOuterPage } from '../ui/outer-page';
import { Conversation } from '../ui/texts/conversation';
import { shownText } from '../ui/texts/kept-text';
import { Said, Say } from '../ui/texts/talk';
import { WeChatHint } from '../ui/texts/we-chat-hint';
import { Awaited, Missing } from '../ui/waiting/needed';
import { type Chat, consult_text, consultedPicture, openChat } from './websocket/chat';
import { chatTime } from './websocket/messages';
import { offerNotifications, showNotification } from './websocket/notifications';
import { findParties, isService } from './websocket/parties';

/** A product's page shows the conversation in a frame, below a title bar of its own. */
const isFramed = $_GET.iframe === '1' && window.parent !== window;
if (isFramed) {
  replaceable.back = () => askOuterPage('back');
  replaceable.toLogin = () => {
    depart();
    // The outer page is asked once keepUntilLogin is done, since its answer may take this frame
    // away.
    keepUntilLogin().then(() => askOuterPage('toLogin'));
  };
}

ready(() => {
  const parties = findParties();
  // Comes before the check for parties, so the page has its title bar even when there is no
  // conversation to show.
  if (!isFramed) set_header('websocket', shownText(parties?.other.name) || '客服');
  // Without both parties no chat is opened at all, and the shopper gets a way back.
  if (!parties) return show(<Unknown />);
  // A message leads to a notification in either case; the outer page hears of it when there is
  // one.
  const chat = openChat(parties, (message) => {
    showNotification(message);
    if (isFramed) askOuterPage('hasNews');
  });
  show(<Talk chat={chat} />);
  chat.history.ask();
});

const Unknown = () => (
  <Nothing
    picture="speech-balloon"
    advice="请返回后重新打开"
    lead={['返回', isFramed ? () => askOuterPage('end') : back]}
  >
    会话信息已失效
  </Nothing>
);

/**
 * Blanks count as empty. An empty field is passed over in silence while messages wait to go out,
 * and otherwise brings the hint.
 */
function formSubmit({ text, socket, sendMessage }: Chat): void {
  const message = text.value.trim();
  // A second tap on the button comes to an empty field.
  if (!message && socket.waiting.value.length) return;
  if (!message) return toast('请输入你遇到的问题!', 1500);
  // Emptied before sending, so that a quick second tap does not send the same text twice.
  text.value = '';
  sendMessage(message);
  // Reached after a message was handed over, not when the page opens or the field was empty.
  offerNotifications();
}

function Talk({ chat }: { chat: Chat }) {
  // A refusal is found by the message's key. The key alone marks it as not sent; a reason, where
  // there is one, follows after a colon.
  const { history, messages, refusals, socket, isLate, text } = chat;
  // Once there is an answer, a missing history no longer replaces the talk but shows its notice
  // above the input field.
  if (!history.answer.value) return <Awaited of={history} name="会话" />;
  // Undefined in an empty conversation, which then shows the line that invites a first question.
  const newest = messages.value[messages.value.length - 1];
  return (
    <div class="still-screen chat">
      <Conversation newest={newest?.key} isOwn={newest?.isSelf}>
        <Earlier chat={chat} />
        {!newest && <p class="beginning">还没有对话，写下您想问的吧</p>}
        <ul class="talk">
          {messages.value.map(({ key, message, isSelf, create_time, isHint }) => (
            <li key={key}>
              {isHint && <time>{chatTime(create_time)}</time>}
              <Turn chat={chat} isOwn={isSelf}>
                {message}
              </Turn>
              {key in refusals.value && (
                <p class="refused" role="alert">
                  未发送{refusals.value[key] && `：${refusals.value[key]}`}
                </p>
              )}
            </li>
          ))}
          <Waiting chat={chat} />
          {isLate.value && (
            <li>
              <WeChatHint />
            </li>
          )}
        </ul>
      </Conversation>
      {socket.trouble.value && (
        <p class="broken" role="status">
          {socket.trouble}
        </p>
      )}
      {/* What has been said while there was none. */}
      {!socket.trouble.value && history.isMissing.value && <Missing of={history} />}
      <Say text={text} label={isService ? '您的回复' : '您的问题'} submit={() => formSubmit(chat)} />
    </div>
  );
}

/** What has been said before, fetched as the reader comes near it. */
function Earlier({ chat: { hasOlder, older, messages } }: { chat: Chat }) {
  // Sits above the messages; its coming into sight is the sign to load more.
  const edge = useRef<HTMLDivElement>(null);
  const isMissing = older.isMissing.value;
  // A new observer reports at once whether the edge is still in sight.
  useEffect(() => {
    // After a failure nothing is watched, or an edge in sight would ask again and again by itself.
    // Missing stands there instead.
    if (!edge.current || isMissing) return;
    const watch = new IntersectionObserver(([seen]) => seen?.isIntersecting && older.ask());
    watch.observe(edge.current);
    // The effect runs anew when the number of messages changes. If a short page leaves the edge in
    // sight, the new observer asks for the next one, until the edge is out of sight or nothing
    // older is left.
    return () => watch.disconnect();
  }, [messages.value.length, isMissing]);
  // Stands after the hooks, which must run in the same order on each render.
  if (!hasOlder.value) return null;
  return (
    <div class="earlier" ref={edge}>
      {isMissing ? <Missing of={older} /> : <i class="spinner" role="status" aria-label="正在加载" />}
    </div>
  );
}

/** What has been written while there is no connection. It takes its place when the mall returns it. */
function Waiting({ chat }: { chat: Chat }) {
  const { socket, messages } = chat;
  // With a working connection the waiting messages are not drawn, even if some are still on their
  // way.
  if (!socket.trouble.value) return null;
  // A message that has come back carries the key it was sent with. With a and b waiting and a
  // already among the messages, just b is drawn here, so nothing appears twice.
  const here = new Set(messages.value.map(({ key }) => key));
  return (
    <>
      {socket.waiting.value
        .filter(({ idempotency_key }) => !here.has(idempotency_key))
        .map(({ idempotency_key, message }) => (
          <li key={idempotency_key} class="waiting">
            <Turn chat={chat} isOwn>
              {message}
            </Turn>
          </li>
        ))}
    </>
  );
}

function Turn({ chat, isOwn, children: message }: { chat: Chat; isOwn: boolean; children: string }) {
  const { name, face } = isOwn ? chat.own : chat.other;
  // The picture goes with the shopper's side of the talk and the exact consulting text. The same
  // words from the other party, or an altered text, make a plain bubble.
  const isConsulting = isOwn && message === consult_text && consultedPicture;
  return (
    <Said by={shownText(name)} face={face} isOwn={isOwn}>
      {isConsulting ? (
        <div class="said asked">
          <img
            src={get_imageView(return_newsrc(consultedPicture) ?? '', 1, 64, 64)}
            alt=""
            width={64}
            height={64}
          />
          <p>{message}</p>
        </div>
      ) : (
        <p class="said">{message}</p>
      )}
    </Said>
  );
}
