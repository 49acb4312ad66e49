/*
 * Shows the shared agreement text under a header of its own.
 */
import { ready, set_header, show } from 'shell';
import { Agreement } from './agreement';

ready(() => {
  set_header('agreement', '用户协议');
  show(
    <div class="agreement-page">
      <Agreement />
    </div>,
  );
});
