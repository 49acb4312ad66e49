import { inYuan } from 'shell';
import { Missing } from '../waiting/needed';
import { freeCash, userInfo } from './figures';

/** Stands below an amount of cash that is to leave the mall, or to be set aside: how much there is for it. */
export const FreeCash = ({ label }: { label: string }) => (
  <>
    <p class="follows">
      {label}
      <b>￥{inYuan(freeCash())}</b>
    </p>
    {userInfo.isMissing.value && <Missing of={userInfo} />}
  </>
);
