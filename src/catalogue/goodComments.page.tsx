import { $_GET, ready } from 'shell';
import { startFreeComment } from './goodComments/free-comment';
import { startOrderReview } from './goodComments/order-review';

/** Writes a comment on what another page has handed over: with a type on an article, else on the goods of an order. */
ready(() => ($_GET.type ? startFreeComment() : startOrderReview()));
