/*
 * Leads a member through becoming a dealer: the form, the result of the application, the card and
 * the papers. Which one appears depends on `qua` in the address and on the record in
 * `application`, which is renewed when the page is shown again. Beside the drawing, an effect
 * watches the same record: it sends a dealer who has read his approval on to the card, and notes
 * the reading once he gets there.
 */
import './applyAuthorize.css';
import { effect } from '@preact/signals';
import { $_GET, goTo, ignoreRefusal, ready, send, set_header, show, whenShown } from 'shell';
import { Awaited, Missing } from '../ui/waiting/needed';
import { Outlines } from '../ui/waiting/outlines';
import { application, isChanging, isSent } from './applyAuthorize/application';
import { Benefits, benefits } from './applyAuthorize/benefits';
import { DealerCard } from './applyAuthorize/dealer-card';
import { DealerForm } from './applyAuthorize/dealer-form';
import { Documents } from './applyAuthorize/documents';
import type { DealerApplication } from './applyAuthorize/records';
import { Result } from './applyAuthorize/result';

/** 1: the dealer's card, 2: the papers of his goods. */
const qua = Number($_GET.qua ?? 0);
/**
 * `qua` goes before `standard`. Any text in `standard` counts, even '0'.
 */
const isStandard = !qua && Boolean($_GET.standard);

const titles = { 0: '经销授权申请', 1: '经销商', 2: '相关资质' };

ready(() => {
  // A `qua` without a title of its own, or one that is no number, gets the first title.
  const title = isStandard ? '经销商尊享权益' : titles[qua as keyof typeof titles];
  set_header('applyAuthorize', title ?? titles[0]);
  if (isStandard) {
    show(<Benefits />);
    benefits.ask();
    return;
  }
  show(<Dealership />);
  application.ask();
  // It may have been decided on meanwhile.
  whenShown(() => {
    // After sending, the form gives way to the result. A form that hasn't been sent stays open, so
    // that coming back to the page doesn't close it.
    if (isSent.value) isChanging.value = false;
    application.renew();
  });
});

const isApproved = ({ examine }: DealerApplication) => Number(examine) === 2;
const isRead = (record: DealerApplication) => isApproved(record) && Number(record.isRead) === 1;

// Runs again with each new answer. An approval that is still unread stays on the page as a result
// when there is no `qua`; it is marked as read only once the page is opened with one.
effect(() => {
  const record = application.answer.value?.record;
  if (!record || !isApproved(record)) return;
  if (!qua && isRead(record)) goTo('applyAuthorize?qua=1', 'replace');
  if (qua && !isRead(record)) setEndRead(record);
});

/** From then on he gets to his card at once. */
function setEndRead({ id }: DealerApplication): void {
  // A refusal is passed over without a message. The record then stays unread, and the next visit
  // with `qua` sends this again.
  send('phone/applicationDistributionAuthorization/setEndRead', { id, isRead: 1 }).catch(ignoreRefusal);
}

function Dealership() {
  // The order of the cases matters. The papers appear even before the application is known, but a
  // member who turns out to have no record gets the form instead.
  const found = application.answer.value;
  // The papers are the same for everybody who has applied.
  if (qua === 2 && (!found || found.record))
    return (
      <>
        <Documents />
        {application.isMissing.value && <Missing of={application} />}
      </>
    );
  if (!found) return <Awaited of={application} name="经销授权" />;
  const { record } = found;
  if (!record || isChanging.value) return <DealerForm />;
  if (qua && isApproved(record)) return <DealerCard of={record} />;
  // The outlines only fill the moment until the effect above has moved on to the card.
  return isRead(record) ? <Outlines /> : <Result of={record} />;
}
